import { getPlanSubjects } from "~/lib/account/user-stats.ts";

/** What a study page is about: the address says so, else it is the student's first subject. */
export const pageSubject = () =>
  new URLSearchParams(location.search).get("subject") || getPlanSubjects()[0] || "General";
