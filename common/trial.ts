/** The feature flag that the server of a trial sends. */
export const TRIAL_FLAG = "is_trial";

/* A trial's server is on the student's own computer. Nobody reads what it stores, so these texts say whom to ask. */

export const NO_SUPPORT_TEAM =
  "This is a trial, and nobody reads its tickets or reports yet. Please ask the person who gave you Vazuzevu, or a teacher.";
/** Codes for phone numbers are shown on the screen, as a trial can't text them. */
export const WHO_GETS_IN =
  "In this trial, your phone number lets you in without your password, in case you forget it. It also lets in anybody else who knows the number.";
export const WHOM_TO_TELL =
  "If someone may be in danger, tell an adult you trust now, or call 112. If someone bothers you, block them: then you don't see each other any more.";
export const NO_MODERATORS = `This is a trial, and nobody reads its reports yet. ${WHOM_TO_TELL}`;
