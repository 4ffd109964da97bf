import { reading, writing } from "./learning-database.ts";
import type { StoredEvent, StoredState } from "./learning-tables.ts";

/** What belongs to one student. Downloaded documents are everybody's. */
export interface LearningRecords {
  events: StoredEvent[];
  state: StoredState[];
}

export const NO_LEARNING_RECORDS: LearningRecords = { events: [], state: [] };

export const learningRecords = () =>
  reading(["events", "state"], async (records): Promise<LearningRecords> => {
    const [events, state] = await Promise.all([records.all("events"), records.all("state")]);
    return { events, state };
  });

/** Another student's records take the place of those that are there: all of them, or none. */
export const replaceLearningRecords = ({ events, state }: LearningRecords) =>
  writing(["events", "state"], async (records) => {
    for (const table of ["events", "state"] as const) records.clear(table);
    for (const event of events) records.put("events", event);
    for (const item of state) records.put("state", item);
  });
