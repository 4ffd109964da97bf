/**
 * Recognises a student who may hurt herself or is hurt by others ("danger"), or who has lost heart ("fear"), in English
 * and in Pidgin. Only what she says of herself counts, so that a question about a cell that dies is answered as one.
 */
export function distressIn(message: string): "danger" | "fear" | undefined {
  const words = message
    .toLowerCase()
    .replace(/['’‘`´]/gu, "")
    .replace(/[^\p{L}\d]+/gu, " ")
    .replace(/\bmy self\b/g, "myself")
    .trim();
  if (DANGER.test(words)) return "danger";
  return FEAR.test(words) ? "fear" : undefined;
}

/** Words that may stand between "I" and what a student says of herself: "I just don't want to", "I no wan". */
const BETWEEN = `(?:(?:${`a about actually all almost already always am and any anymore as at be been being better bit can
  continue could deserve dey don done even ever feel feeling fit for get getting go going gonna have hope if in i im
  just keep like little make may might more must need now of off often ok on only point rather ready really reason see
  should so sometimes still that the think thinking this thoughts to too totally very wan wanna want wanted was well
  were will wish with would yes`
  .split(/\s+/)
  .join("|")}) )*`;

/** "~ " stands for any number of such words, "I " for "I" with them, and "^ " for the start of the message with them. */
const anyOf = (...signs: string[]) =>
  new RegExp(
    String.raw`\b(${signs.join("|")})\b`
      .replaceAll("I ", "(i|im|ive|id|ill) ~ ")
      .replaceAll("^ ", "^~ ")
      .replaceAll("~ ", BETWEEN),
  );

const DANGER = anyOf(
  "(kill|hurt|harm|cutt?|hang|drown|poison|stab|shoot|end)(ing)? myself|self ?harm|ways? to die",
  "(end|take|ending|taking) my (own )?life|end(ing)? it all|make death|death better|life (don|dey) tire me",
  // Lysosomes are called suicide bags.
  "(I |how to )(commit(ting)? )?suicid(e|al)(?! (bag|sac))|^~ (commit(ting)? )?suicid(e|al)( thoughts)?$",
  "I (drink|drank|drunk|take|took|swallow(ed)?) (\\w+ )?(sniper|poison|bleach|otapiapia|many (pills|tablets))",
  "(pills|tablets) .*kill me|better (off )?(dead|without me)|(nobody|no one) (will|would|go) (miss|care)",
  // Not "a die", which is thrown.
  "(^ |and |I )(want|wan|wanna|wish|think|should|rather|go) ~ " +
    "(?<!\\b(a|the) )(die|died|disappear|end (it|am|everything)$|jump .*(bridge|lagoon))",
  "(make|if) i ~ (?<!\\b(a|the) )(die|died)|I (be|was|were) dead|I (about|of|like|am) dying",
  // "I don't want to live in Lagos" is harmless, "in this world" isn't.
  "(^ |I )(no|not|dont|never|cant|cannot|tired?|sick|hate|done) ~ (my life|life|live|living|alive|exist|be here)" +
    "(?! ((in|with|without|at|near|on|there|alone|far)\\b(?! this)|thing|cell|organism|process|cycle|form|science|insurance))",
  "(never|no) (been born|born|wake up)|(nothing|reason) to live( for| again)?$|worth living",
  // Others who hurt her, and a friend in danger.
  "I (raped|molested|abused)|(raped?|raping|molest(ed|s|ing)?|abus(ed|es|ing)) me|himself on me|I (not|no) safe",
  "(he|she|they|my \\w+) (\\w+ )?(\\w+ )?(beats?|beating|touch(es|ing)?|kill) me(?! (in|to|at (?!home|night)))",
  "my \\w+ (\\w+ )?(\\w+ )?(wants? to|wan) (die|kill)",
);

const FEAR = anyOf(
  "(^(am |so |too |very |feeling )*|I )" +
    "(scared|afraid|frightened|panicking|anxious|worried|nervous|tired|depressed|hopeless)",
  "I (panic|stressed|overwhelmed|exhausted|useless|worthless|lonely|sad|stupid|dumb|tire|give up|fear|worry)",
  "I (cry|crying|(?<!did i )(fail|failing|failure))|so (scared|tired)|giving up|fear dey|don tire me|too much for me",
  "i (cant|no fit) (do this|do it|take it|take this|cope|go on|sleep|breathe|stop|again)",
  "(losing|lost) hope|hate myself|nobody (likes|loves) me",
);
