interface ProfileAnswers {
  first: string;
  last: string;
  state: string;
  /** To the use of their data. */
  hasConsented: boolean;
}

/** What the student is asked for next; empty when all is there. */
export function whatIsMissing({ first, last, state, hasConsented }: ProfileAnswers) {
  if (!first.trim()) return "Please enter your first name.";
  if (!last.trim()) return "Please enter your last name.";
  if (!state) return "Please select your state.";
  return hasConsented ? "" : "You must accept the data policy to continue.";
}
