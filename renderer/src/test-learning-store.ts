import { reading, writing } from "~/lib/learn-v2/learning-database.ts";

/** What the learn area has stored of the student. */
export const learningRecords = () =>
  reading(["events", "state"], async (records) => {
    const [events, state] = await Promise.all([records.all("events"), records.all("state")]);
    return { events, state };
  });

/** For the next test. */
export const emptyLearningStore = () =>
  writing(["events", "state"], async (records) => {
    for (const table of ["events", "state"] as const) records.clear(table);
  });
