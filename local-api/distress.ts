/**
 * Recognises a student who may hurt herself ("danger") or who has lost heart ("fear"), in English and in Pidgin.
 * Only what she says of herself counts, so that a question about a cell that dies is answered as a question.
 */
export function distressIn(message: string): "danger" | "fear" | undefined {
  const words = message
    .toLowerCase()
    .replace(/['’‘`´]/gu, "")
    .replace(/[^\p{L}\d]+/gu, " ")
    .replace(/\bmy self\b/g, "myself")
    .trim();
  if (DANGER.some((sign) => sign.test(words))) return "danger";
  return FEAR.some((sign) => sign.test(words)) ? "fear" : undefined;
}

/** Words that may stand between "I" and what a student says of herself: "I just don't want to", "I no wan". */
const BETWEEN = `(?:(?:${`a about actually all almost already always am and any anymore as at be been being better bit can
  could deserve dey don done even ever feel feeling fit for get getting go going gonna have hope if in i im just keep
  like little make may might more must need now of off often ok only point ready really reason see should so sometimes
  still that the think thinking thoughts to too totally very wan wanna want wanted was well were will wish would`
  .split(/\s+/)
  .join("|")}) )*`;
const I = String.raw`\b(?:i|im|ive|id|ill) ${BETWEEN}`;

const DANGER = [
  /\bsuicid|\bself ?harm|\bbetter off dead\b|\bworth living\b|\bnever wake up\b/,
  /\b(?:kill|hurt|harm|cutt?|hang|drown|poison|stab|shoot|end)(?:ing)? myself\b/,
  /\b(?:end|take|ending|taking) my (?:own )?life\b|\bend(?:ing)? it all\b/,
  new RegExp(`${I}(?:drink|drank|take|took|swallow|swallowed) (?:\\w+ )?(?:sniper|poison|bleach)\\b`),
  new RegExp(
    `(?:^|\\band |${I})(?:want|wan|wanna|wish|think|should|rather|go) ${BETWEEN}(?:die|died|disappear)\\b`,
  ),
  new RegExp(`\\b(?:make|if) i ${BETWEEN}(?:die|died)\\b`),
  new RegExp(`${I}(?:(?:be|was|were) dead|(?:about|of|like|am) dying)\\b`),
  // "I don't want to live in Lagos" is harmless, "in this world" isn't.
  new RegExp(
    `${I}(?:no|not|dont|never|cant|cannot|tired|sick|hate) ${BETWEEN}(?:my life|life|live|living|alive|exist|be here)\\b` +
      "(?! (?:(?:in|with|without|at|near|on|there|alone|far)\\b(?! this)|thing|process|cycle|form|science))",
  ),
];

const FEAR = [
  new RegExp(
    `(?:${I}|^(?:so |too |very |feeling )?)(?:scared|afraid|frightened|panicking|anxious|worried|nervous|tired|depressed|hopeless)\\b`,
  ),
  new RegExp(`${I}(?:panic|stressed|overwhelmed|exhausted|useless|worthless|lonely|give up|giving up)\\b`),
  /\bi (?:dey )?fear\b|\bi (?:will|go|am going to) fail\b|\bim going to fail\b/,
  /\bi cant (?:do this|do it|take it|take this|cope|go on)\b|\bso (?:scared|tired)\b|\bgiving up\b/,
];
