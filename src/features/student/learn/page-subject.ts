import { getPlanSubjects } from "~/lib/account/user-stats.ts";

/** Returns the subject in the page's address, or else the student's first one. */
export const pageSubject = () =>
  new URLSearchParams(location.search).get("subject") || getPlanSubjects()[0] || "General";
