import { useVisitQuery } from "../use-visit-query.ts";

/** A list on this computer, as it was when the page was opened. One that can't be read is empty. */
export const useAsOpened = <Entry>(read: () => Promise<Entry[]>) =>
  useVisitQuery([], () => read().catch((): Entry[] => [])).data;
