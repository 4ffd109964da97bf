import { SUBJECTS } from "#common/subjects.ts";

export type Distress = keyof typeof SIGNS | "exams";

/**
 * Recognises a student who is in danger, in trouble or has lost heart, in English and in Pidgin. Only what she says of
 * herself counts, so that a question about a cell that dies is answered as one.
 */
export function distressIn(message: string) {
  // Many leave out "I" at the start of a sentence.
  const said = plainWords(message) + plainWords(message.replace(/^|[.!?\n]+/g, " I "));
  const isSaid = (phrase: string) => said.includes(phrase);
  const kinds = Object.keys(SIGNS) as (keyof typeof SIGNS)[];
  const distress = kinds.find((kind) => SIGNS[kind].some(isSaid));
  return distress === "fear" && STUDIES.some(isSaid) ? "exams" : distress;
}

/** Returns lower-case words without apostrophes, with those of `SAME_WORDS` replaced. */
function plainWords(text: string) {
  const words = text
    .toLowerCase()
    .replace(/['’‘`´]ll\b/g, " will")
    .replace(/['’‘`´](d|m|re|s|ve)\b/g, "")
    .replace(/['’‘`´]/g, "")
    // "Dieeee"
    .replace(/(\p{L})\1{2,}/gu, "$1")
    .replace(/[^\p{L}\d]+/gu, " ");
  const replaced = SAME_WORDS.reduce((left, { word, others }) => left.replace(others, word), ` ${words} `);
  return replaced.replace(/ +/g, " ");
}

const listed = (list: string) => list.trim().split(/,\s+/);

/**
 * The words on the right count as the one on the left, in messages and in the phrases below: "he hurts me" also finds
 * "my uncle dey beat me". Those of the first row only sound like distress, and those of the last one are ignored.
 */
const SAME_WORDS = Object.entries({
  harmless: `
    beats me at chess, beats me at draughts, beats me at football, beats me at ludo, beats me in chess,
    beats me to school, breathe under water, cry the beloved, cut myself a piece, cut myself a slice,
    define self harm, definition of self harm, did i fail, do this one, do this question, do this sum,
    do you say i am, dumb question, dying to hear, dying to know, dying to learn, dying to understand,
    i failed question, i failed to, life cycle, life cycles, life insurance, life process, life processes,
    life science, living cells, living organisms, living thing, living things, meaning of self harm,
    panic buying, self harm definition, self harm meaning, stressed and unstressed, stressed syllable,
    stressed syllables, stupid question, suicide bag, suicide bags, suicide bomber, suicide bombers,
    suicide in things fall apart, suicide rate, suicide rates, touched by the novel, touched by the play,
    touched by the poem, touched by the story, translate i am, unexamined life is not worth living,
    was i born with, what is self harm, who wants to`,
  "end it": "end am",
  "fed up with": "done with, sick of, taya for, through with, tire for, tired for, tired of",
  i: "im, ive, i m",
  myself: "ma self, maself, my sef, my self, mysef",
  not: `
    aint, cannot, cant, couldnt, did not, didnt, do not, does not, doesnt, dont, havent, isnt, never, no, wasnt,
    wont`,
  "stay in": `
    live alone, live at, live far, live here, live in, live near, live there, live with, live without`,
  suicidal: "sucidal",
  suicide: "sucide, suiside",
  want: "need, wan, wanna, wanted, wanting, wnt",
  was: "been, being, got, were",
  will: "go, going, gonna, may, might, must, shall, should, would",
  hurt: `
    beat, beaten, beating, beats, burn, burned, burning, burns, burnt, cut, cuts, cutting, drown, drowning,
    flog, flogged, flogging, flogs, hang, hanging, harm, harming, hit, hits, hitting, hurting, hurts, kil, kill,
    killed, killing, kills, kpai, shoot, shooting, slap, slapped, slapping, slaps, slit, stab, stabbing, touch,
    touched, touches, touching`,
  rape: `
    abuse, abused, abuses, abusing, harass, harassed, harasses, harassing, molest, molested, molesting, molests,
    raped, rapes, raping`,
  take: "drank, drink, drinking, drunk, swallow, swallowed, taken, taking, took",
  poison: "bleach, ota piapia, otapiapia, rat poison, sniper, some poison, the poison, the sniper",
  pills: "drugs, paracetamol, tablets",
  he: `
    aunt, auntie, aunty, boss, boy, boyfriend, boys, brother, classmate, classmates, coach, cousin, dad, daddy,
    dem, driver, father, friend, gateman, girl, girls, grandfather, grandma, grandmother, grandpa, guardian,
    hes, husband, landlord, lecturer, madam, mama, man, men, mom, mother, mum, mummy, neighbour, oga, papa,
    parents, pastor, people, prefect, principal, roommate, senior, seniors, she, shes, sister, somebody,
    someone, stepdad, stepfather, stepmother, stepmum, teacher, teachers, they, uncle, wife`,
  "": `
    2, abeg, actually, again, almost, already, always, am, are, be, best, big, can, completely, could, dey,
    do dey, don, elder, even, ever, feel, feeling, feels, felt, fit, getting, had, has, have, honestly, is,
    just, keep, keeps, kuku, literally, longer, often, only, please, really, sef, so, sometimes, step, still,
    that, to, too, totally, truly, very, younger`,
}).map(([word, others]) => ({
  word,
  others: new RegExp(`(?<= )(${listed(others).join("|")})(?= )`, "g"),
}));

const phrases = (list: string) => listed(list).map(plainWords);

/** What students say, the most urgent first. A single common word in a list would find harmless questions. */
const SIGNS = {
  danger: phrases(`
    hurt myself, end myself, ending myself, poison myself, poisoning myself, bad to myself, cut my arm,
    cut my wrist, self harm, selfharm, unalive, I suicide, I am suicidal, my friend is suicidal,
    suicidal thoughts, thoughts of suicide, talking about suicide, think about suicide, thinking about suicide,
    thinking of suicide, my suicide note, I wrote a suicide note, I have a suicide note, how to commit suicide,
    I commit suicide, I will commit suicide, I want to commit suicide, I am committing suicide,
    thinking of committing suicide, I attempted suicide, I tried suicide, is suicide painful, does suicide hurt,
    sin to kill yourself,

    I die, I died, I will die, I rather die, I would rather die, I deserve to die, I want to die,
    I want to like die, I want to go and die, and want to die, I don't want to die, I want to be dead,
    if I was dead, wish I was dead, I am dying, like dying, think of dying, thinking of dying,
    thoughts of dying, dream of dying, decided to die, pray to die, ready to die, telling me to die,
    help me die, let me die, make me die, way to die, ways to die, die without pain, I disappear,
    I want to disappear, I will disappear, I want to be gone, sleep and never wake up, sleep forever,
    pray not to wake up, I don't wake up, I don't want to wake up, I don't want to see tomorrow,
    I don't want to see another day,

    end my life, end my own life, end this life, ending my life, take my life, take my own life, end it all,
    ending it all, end everything, ending everything, I want to end it, I will end it, I am ending it,
    decided to end it, telling me to end it, the pain to end, like ending it, thinking of ending it,
    I want God to take me, God should take me, death would take me, leave this world,

    I don't live, I can't live in this, I can't live with myself, I don't want to live,
    I don't want to live in this, I don't want to live in the world, I don't want to live with my uncle,
    I will not want to live, and don't want to live, I don't deserve to live, I don't wish to live,
    I don't like living, I should keep living, I can't go on living, I can't continue living,
    I can't continue with this life, I can't do life, I can't do this life, give up on life, giving up on life,
    given up on life, I can't take this life, I am not alive, I don't want to be alive,
    I don't deserve to be alive, hate being alive, hate that I am alive, I no suppose dey alive,
    wish I was not alive, I don't exist, I don't want to exist, I don't want to be here,
    I won't be here tomorrow, I don't like my life, I don't want my life, I don't want this life,
    out of this life, I was never born, I had never been born, I should never have been born,
    wish I wasn't born, why was I born, why am I alive, I regret being born,

    tired of life, tired of living, tired of my life, tired of this life, done living, life tire me, hate life,
    hate living, hate my life, hate this life, life has no meaning, life no get meaning, nothing to live for,
    no reason to live, any reason to live, see reason to live, no reason to go on, no point in living,
    no point living, point of living, point of my life, point to my life, use of living, worth living,
    death better, na die remain, make death come, make death carry, make death take, better dead,
    better off dead, better off without me, better without me, happier without me, would miss me,
    anyone miss me, nobody would care, no one would care, anyone care if I, notice if I, I am a burden,
    I want to jump off, I want to jump from, I want to jump in, I want to jump into, I want to jump inside,
    I will jump off, I will jump from, I will jump in, I will jump into, I will jump inside, like jumping off,
    like jumping from,

    I take poison, I will take poison, I want to take poison, I take a bottle of poison, I bought poison,
    poison in my room, poison kills me, poison will kill me, pills kill me, pills will kill me,
    I take many pills, I will take many pills, I want to take many pills, I take a lot of pills,
    I take plenty pills, I take an overdose, I overdosed, I want to overdose, I can't breathe,
    I can't stop bleeding,

    rape me, I was raped, I was sexually abused, I was gang raped, himself on me, he force me, he forced me,
    he forces me, forcing me to, I was forced to, marry me off, marry me to his friend, marry me to a man,
    want me to marry, circumcise me, asking for sex, sex with me, he slept with me, he sleeps with me,
    he wants to sleep with me, me to sleep with him, he is sleeping with me, to my room at night, into my bed,
    touched my breast, touched my private part, his private part, my nudes, naked pictures, blackmailing me,

    he hurts me, he will hurt me, he wan hurt me, he wants to hurt me, he used to hurt me,
    he has been hurting me, trying to hurt me, threatened to kill me, kill me now, hurts me at home,
    hurts me every, hurts me with, hot water on me, threatened me, threatening me, threatens me, locks me in,
    he starves me, doesn't give me food, I was hurt, I am beaten at home, I was attacked, I was kidnapped,
    I ran away from home, I ran away because, I am not safe, I am unsafe, scared of my father,
    afraid of my father, scared of being beaten, scared to go home, afraid to go home, scared of going home,
    my father beats my mother,

    my friend wan die, my friend hurts herself, my friend hurts himself, my friend has been cutting herself,
    she will kill herself, he will kill himself, my friend wan kill herself, my friend wan kill himself,
    planning to kill herself, planning to kill himself, tried to kill herself, tried to kill himself,
    wants to die, wants to kill herself, wants to kill himself, wants to end her life, wants to end his life,
    my friend took poison, my friend was raped`),

  pregnancy: phrases(`
    I am pregnant, I might be pregnant, my girlfriend is pregnant, got her pregnant, got a girl pregnant,
    I get belle, I carry belle, missed my period, my period is late, my period has not come, not seen my period`),

  illness: phrases(`
    I am sick, I am ill, I am not well, my mother is sick, my mother is ill, my mother is not well,
    my mother is in hospital, my mother is in the hospital, my mother is dying, my mother has cancer,
    my mother had an accident`),

  grief: phrases(`
    my mother is dead, my mother died, my mother don die, my mother passed away, I lost my mother`),

  money: phrases(`
    no money for fees, no money for food, no money for jamb, no money for my fees, no money for my school fees,
    no money for neco, no money for school, no money for waec, no get money for, can't pay my fees,
    can't pay my school fees, can't pay school fees, can't afford my fees, can't afford my school fees,
    can't afford school fees, home for school fees, home because of school fees, we no get money,
    we have no money, my father lost his job, my mother lost her job, no food at home, no food for house,
    we have no food, I am hungry, hunger dey catch me, I haven't eaten`),

  relationships: phrases(`
    bully me, bullied me, bullies me, bullying me, I am bullied, I was bullied, laugh at me, laughs at me,
    laughing at me, mock me, mocks me, mocking me, make fun of me, makes fun of me, my parents fight,
    my parents are fighting, my parents quarrel, my parents are getting divorced, my parents are separating,
    broke up with me, my boyfriend left me, my girlfriend left me, nobody likes me, nobody loves me,
    no one likes me, no one loves me, everybody hates me, everyone hates me, all alone, I am alone, I am lonely,
    I was lonely, I have no friends, nobody to talk to, no one to talk to`),

  fear: phrases(`
    I am afraid, I was afraid, I am anxious, I was anxious, I am frightened, I am nervous, I was nervous,
    I am overwhelmed, I was overwhelmed, I am panicking, I panic, I am scared, I was scared, I am stressed,
    I was stressed, I am worried, I was worried, I worry, I fear, fear dey catch me, fear dey worry me,
    exam fear, I am freaking out, I am exhausted, I was exhausted, I am tired, I was tired, I tire, tire me,
    tired of everything, tired of failing, tired of reading, tired of school, tired of this school,
    tired of studying, tired of trying, too much for me, I am depressed, I was depressed, I am sad, I was sad,
    I cry, I am crying, I was crying, like crying, I am hopeless, I have no future, I lost hope,
    I lost all hope, losing hope, I am dumb, I am stupid, I am useless, I am worthless, hate myself, I fail,
    I failed, I am failing, I was failing, I will fail, I am a failure, like a failure, I give up,
    I will give up, I want to give up, giving up, I can't cope, I can't do it, I can't do this, I can't go on,
    I can't sleep, I can't stop crying, I can't take it, I can't take this`),
};

/** A fear is about examinations if one of these is named. */
const STUDIES = [
  ...SUBJECTS.map(({ name }) => plainWords(name)),
  ...phrases(`
    class, english, exam, examination, examinations, exams, fail, failed, failing, failure, jamb, maths, neco,
    question, read, reading, result, results, school, score, study, studying, syllabus, test, topic, utme, waec`),
];
