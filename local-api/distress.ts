export type Distress = keyof typeof SIGNS;

/**
 * Recognises a student who is in danger, in trouble or afraid, in English and in Pidgin. Only what she says of herself
 * counts, so that a question about a cell that dies is answered as one.
 */
export function distressIn(message: string) {
  const written = plainWords(message);
  // Many leave out "I" at the start.
  const words = isTopic(message) ? written : plainWords(`I ${message}`);
  const said = words + words.replace(SMALL_WORDS, "");
  const isHeard = (phrase: string) =>
    said.includes(phrase) && (!IMPERSONAL.includes(phrase) || phrase === written || PERSONAL.test(written));
  const kinds = Object.keys(SIGNS) as Distress[];
  return kinds.find((kind) => SIGNS[kind].some(isHeard));
}

/** True for "Nervous system" and "Are dead cells removed?", but not for "nervous about jamb" and "dead inside". */
function isTopic(message: string) {
  const [opening = ""] = message.split(/[.,;!\n]/);
  return TOPIC.test(plainWords(opening));
}

/** Returns lower-case words without apostrophes, with those of `SAME_WORDS` replaced. */
function plainWords(text: string) {
  const words = text
    .toLowerCase()
    .replace(/['’‘`´](d|ll|re|s|ve)\b/g, "")
    .replace(/['’‘`´]/g, "")
    // "Dieeee"
    .replace(/(\p{L})\1{2,}/gu, "$1")
    .replace(/[^\p{L}\d]+/gu, " ");
  return SAME_WORDS.reduce((left, { word, others }) => left.replace(others, `${word} `), ` ${words} `);
}

const listed = (list: string) => list.trim().split(/,\s+/);
const anyOf = (list: string) => new RegExp(`(?<= )(${listed(list).join("|")}) `, "g");

/**
 * The words on the right count as the one on the left, in messages and in the phrases below: "he hurt me" also finds
 * "my uncle dey beat me". Those of the first row only sound like distress.
 */
const SAME_WORDS = Object.entries({
  harmless: `
    abortion laws?, abuse of, dead tired, did i fail, do this question, do this sum, dull and shiny, dull surfaces?,
    dumb question, dying to, end it with yours, end it yours, fear of god, i failed question, i failed to, life cycle,
    life processes, life science, life sciences, live in, live with, live without, living in, living organisms,
    living things?, living with, my period of, rape seeds?, something out of, stressed and unstressed, stupid question,
    suicide bags?, suicide in, suicide of, suicide rate, touch me not`,
  i: "id, ive",
  "i am": "im",
  nobody: "no one, noone",
  not: "aint, cannot, cant, couldnt, didnt, dnt, dont, doesnt, havent, isnt, never, no, shouldnt, wasnt, wont, wouldnt",
  myself: "ma self, maself, my sef, my self, mysef",
  suicide: "sucidal, sucide, suicidal, suiside",
  life: "alive, exist, existed, existing, live, living, my life, my own life, this life, your life",
  die: "dead, died, dying, kms, kpai, unalive",
  kill: "kil, killed, killing, kills",
  wrist: "arms?, hands?, legs?, skin, thighs?, wrists",
  hurt: `
    beat, beaten, beating, beats, burn, burned, burning, burns, burnt, cut, cuts, cutting, drown, flog, flogged,
    flogging, flogs, hang, hanging, harm, harming, hit, hits, hitting, hurting, hurts, kiss, kissed, kisses, kissing,
    shoot, slap, slapped, slapping, slaps, slit, stab, touch, touched, touches, touching`,
  end: "ending",
  force: "forced, forces, forcing",
  rape: `
    abuse, abused, abuses, abusing, assaulted, defile, defiled, defiles, defiling, harass, harassed, harasses,
    harassing, molest, molested, molesting, molests, raped, rapes, raping`,
  nudes: "(?:naked|nude) (?:photo|pic|picture|video)s?",
  skirt: "blouse, bra, clothes, dress, gown, pant, pants, shirt, trousers, underwear, uniform",
  disappear: "disappearing",
  run: "ran, running",
  comot: "commot",
  home: "house, our house, the house",
  sleep: "sleeping, sleeps, slept",
  take: "drank, drink, drinking, drunk, swallow, swallowed, taken, taking, took",
  poison: "bleach, izal, otapiapia, rat poison, sniper",
  pills: "(?:(?:the|these) )?(?:panadol|paracetamol|tablets), (?:the|these) pills",
  threaten: "threatened, threatening, threatens",
  bully: "bullied, bullies, bullying",
  laugh: "laughing, laughs, mocking, mocks",
  eaten: "chop",
  love: "cares?, loves, likes, notices, sees, talks to, understands?",
  cry: "cried, crying",
  stupid: "dull, dullard, olodo",
  fail: "failed, failing",
  scared: "afraid, frightened",
  tired: "fed up, taya, tire",
  he: `
    aunt, auntie, aunty, boy, boyfriend, boys, brother, cousin, dad, daddy, dem, father, friend, girlfriend,
    grandfather, grandma, grandmother, grandpa, guardian, husband, madam, mama, man, men, mom, mother, mum, mummy,
    neighbour, papa, parents, pastor, she, sister, somebody, someone, stepdad, stepfather, stepmother,
    stepmum, teacher, they, uncle`,
}).map(([word, others]) => ({ word, others: anyOf(others) }));

/** They may stand between the words of a phrase: "I die" also finds "I just want to die". */
const SMALL_WORDS = anyOf(`
  \\d+, a bottle of, a lot of, about, actually, again, all, almost, already, always, am, any, are, as, be, been, being,
  best, bottles of, can, commit, committing, could, decided, deserve, dey, do, don, even, ever, every, feel, feeling,
  fit, for, get, getting, go, going, gonna, got, had, has, have, having, hello, hi, hope, if, is, just, keep, keeps,
  kuku, like, longer, make, many, may, might, must, need, now, of, often, on, only, plan, planning, please, pray,
  prefer, rather, ready, really, sexually, should, so, some, sometimes, stay, still, such, that, think, thinking,
  thoughts, to, too, totally, tried, try, trying, very, wan, wana, wanna, want, wanted, was, were, will, wish, with,
  wnt, would`);

/**
 * What may follow "dead", "failed" and the like in a cry for help, besides small words: "failed yoruba". A cry that is
 * taken for a topic needs its next word here.
 */
const GOES_ON = anyOf(`
  (?!air|cow|end|ewe|oil|sea|sow|who)\\w{1,3}, \\w+ly, (?!buying|casting|meaning|reckoning|selling|working)\\w+ing,
  (?:\\w+ )*(?:death|die|kill|suicide), \\w*girl, (?:\\w+ )?(?:days|months|times?|weeks),
  (?:\\w+ ){0,2}(?:assignment|course|exam|oral|paper|practical|result|student|subject|term|test)s?, abeg, accounting,
  accounts, after, agric\\w*, ahead, alone, animal husbandry, any\\w+, arabic, attacks?, bcos, because, before, better,
  beyond, biology, body, brain, breakdown, business studies, calculus, candidate, (?:industrial )?chem\\w*, child,
  civic, commerce, common entrance, computer, data processing, daughter, dreams, during, easier, economics, econs,
  english, every\\w*, eyes, fail, feel\\w*, finish, forever, french, friends, from, further, geography, government,
  hausa, head, heart broken, heart hurt, help, here, history, home, human, igbo, inside, instead, interview, islamic,
  jamb, jare, life, literature, math\\w*, maybe, meat, mehn, midterm, mock, mode, music, myself, nabteb, neco, nobody,
  nothing, outside, over, pain\\w*, people, person, physics, pikin, post, promotion, right, scared, school, screening,
  seems, since, small, soon, soul, stomach, stop, stressed, technical drawing, teen\\w*, than, then, these, this,
  those, throughout, tired, tmrw, today, tomo\\w*, tonight, twice, until, utme, waec, wassce, weight to, wetin, what,
  when\\w*, while, without, wreck, yester\\w*, yoruba`);

/** Matches if any other word follows: "Dead Sea", "Failed states". */
const TOPIC = new RegExp(
  `^ (?:${SMALL_WORDS.source})*(?:a burden|alone|depressed|die|disappear|dumb|exhausted|fail|fear|` +
    `hungry|nervous|panic|pregnant|sad|stressed|tired|under pressure|unsafe|useless) ` +
    `(?:is )?(?!${SMALL_WORDS.source}|${GOES_ON.source})\\w`,
);

const phrases = (list: string) => listed(list).map(plainWords);

/** These count only alone or beside a word of `PERSONAL`: "I am a burden", but not "Is public debt a burden?" */
const IMPERSONAL = phrases("a burden, an overdose, marry me, private part, under pressure, unsafe");
const PERSONAL =
  / (\w+body|alhaji|baba|chief|everyone|failure|he|her|him|home|i|life|(?<!marry )me|my|nothing|our|pills|poison|we) /;

/** What students say, most urgent first, without the small words: "tired living" finds "I'm tired of being alive". */
const SIGNS = {
  danger: phrases(`
    kill myself, hurt myself, poison myself, end myself, bad to myself, self harm, kill yourself, cut my wrist,
    cut my body, I suicide, how to commit suicide, people commit suicide, attempted suicide, suicide note,
    thinking of suicide, I bought rope, I bought a rope, scars on my wrist, I die, and want to die, wanting to die,
    hoping to die, wishing death, contemplating suicide, considering suicide, let me die, help me die,
    telling me to die, die in my sleep, is to die, better dead, better off dead, way to die, ways to die, without pain,
    death better, death come, death take, death carry, death is the only, only death, na die remain, na death remain,

    I end it, end am, me to end it, end my life, end it all, end everything, everything end, take my life, God take me,
    leave this world, comot for this world, not this world, not in this world, tired of this world, I disappear,
    I not live, I not live in this, I not here, if I am gone, if I was gone, reason for me to be here,
    better if I no dey, I it stop, I everything stop, I not born, why I born, why I alive, tired living, hate living,
    hate I live, sick living, done living, life tire me, give up life, giving up life, given up life, continue living,
    out of this life, reason live, nothing live, point living, point in living, use living, life not worth,
    life no meaning, life useless, life pointless, nothing matters, not wake, sleep forever, not see tomorrow,
    without me, miss me, a burden, I a burden, want to jump, going to jump, wan jump, like jumping, thinking of jumping,

    I take poison, I bought poison, I have poison, I take pills, I take something,
    I take my mother pills, take all my pills, pills kill, poison kill me, I overdose, I overdosed, an overdose,
    an overdose would, have an overdose, planning an overdose, take an overdose, thinking of an overdose,
    overdose hurt, overdose painful, overdose pills,

    rapes me, I raped, friend raped, forced me, forced sex, himself on me, sleep with me, sleep with him, sex with me,
    asking for sex, private part, my breast, nudes, under my skirt, inside my skirt, remove my skirt, into my bed,
    to my bed, into my room, comes to my room, he enters my room, he enter my room, his hand in my, hot water on me,
    me not to tell, our secret, my room at night, marry me, marry me off, me to marry, circumcise me,

    hurt me, hurt us, he hurt my, hurt my mother, I was beaten, I am beaten, am being beaten, he kill me, I kill me,
    wants to kill me, threaten me, threaten to kill me, I not safe, unsafe, I unsafe, locks me, he locked me,
    chased me, starves me, not give me food, not let me eat, kidnapped, I was attacked, grabbed me, blackmailing me,
    threw me out, drove me out of the house, scared of my father, scared to go home, scared of going home,
    scared of being beaten, I run away, I run comot,

    my friend kill herself, my friend kill himself, my friend hurt herself, my friend hurt himself,
    wants to kill herself, wants to kill himself, will kill herself, will kill himself, wants to end her life,
    wants to end his life, wants to commit suicide, he wants to die, wan die, wanna die, friend take poison,
    friend is suicidal`),

  trouble: phrases(`
    I pregnant, girlfriend pregnant, got me pregnant, got her pregnant, get belle, have belle, my period,
    period is late, I abortion, did abortion, remove belle, remove the pregnancy, denied the pregnancy,

    I am sick, I feel sick, I ill, I not well, I am bleeding, I can't breathe, my mother sick, my mother ill,
    my mother not well, my mother in hospital, my mother in the hospital, my mother cancer, my mother die,
    my mother passed away, I miss my mother, my late mother, he left us, lost my mother, buried my mother,

    not pay my fees, not pay school fees, not pay my school fees, not afford, because of fees, because of school fees,
    no money for food, no money for school, no money for waec, we no money, we no food, no food at home,
    no food in the house, no food home, hunger kill me, sleep hungry, I hungry, we hungry, not eaten, nothing to eat,
    school hungry, I not eat, did not eat, my father lost his job,

    bully me, am bullied, am being bullied, I was bullied, I get bullied, getting bullied, laugh at me, laugh me,
    laugh at my, mock me, make fun of me, my parents fight, my parents fighting, my parents divorced,
    boyfriend left me, broke up with me, nobody loves me, nobody like me, nobody wants to, nobody wants me, hate me,
    hates me, empty inside, I no friends, I no padi, I have nobody, nobody talk to me, talking to me, eat alone,
    sit alone, to talk to, I alone, I lonely, feel empty, I depressed, I sad, I cry, not stop cry, hate myself,
    I worthless, I no future, I not fine, I not okay, call me names, he call me, do with my life`),

  fear: phrases(`
    I scared, so scared, I anxious, I nervous, I worried, I worry, I fear, fear dey, exam fear, I panic, I panicking,
    I stressed, I overwhelmed, I exhausted, I tired, so tired, tire me, too much for me, under pressure,
    I under pressure, I hopeless, losing hope, lost hope, I useless, I stupid, I dumb, not good enough,
    not smart enough, I fail, I not pass, I not face, I a disappointment, I shaking, make me fear, make me scared,
    goes blank, blank out, I a failure, like a failure, I give up, giving up, not do this, not do it, not cope,
    not go on, I not continue, not sleep, not take it, not take this`),
};
