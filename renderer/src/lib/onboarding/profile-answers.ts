interface ProfileAnswers {
  first: string;
  last: string;
  state: string;
  /** Consent to the use of their data. */
  hasConsented: boolean;
}

/** Returns a message for the first missing field; empty if the form is complete. */
export function whatIsMissing({ first, last, state, hasConsented }: ProfileAnswers) {
  if (!first.trim()) return "Please enter your first name.";
  if (!last.trim()) return "Please enter your last name.";
  if (!state) return "Please select your state.";
  return hasConsented ? "" : "You must accept the data policy to continue.";
}
