import { useVisitQuery } from "../use-visit-query.ts";

/** Reads a stored list once, so that it doesn't change while the page is open. Empty if it can't be read. */
export const useSnapshot = <Entry>(read: () => Promise<Entry[]>) =>
  useVisitQuery([], () => read().catch((): Entry[] => [])).data;
