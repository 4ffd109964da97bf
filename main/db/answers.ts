import type { Answerers, Mutations, Queries } from "../contract.ts";
import type { QuestionBank } from "./connection.ts";
import { countInstalledQuestions, listInstalledSubjects } from "./installed-subjects.ts";

/** The function behind every channel that needs the question bank, under the channel's own name. */
export const answers: Partial<Answerers<Omit<Queries, "getLocalBundle"> & Mutations, [bank: QuestionBank]>> =
  {
    listInstalledSubjects,
    countInstalledQuestions,
  };
