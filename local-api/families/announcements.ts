import { announcements as rows } from "#common/api/announcements.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

const ANNOUNCEMENTS = [
  {
    type: "new_content",
    subjectSlug: "biology",
    title: "Practical: what is in the food?",
    description: "Four tests, step by step, with what to write down for each.",
  },
  {
    type: "tip",
    title: "Read the explanation even when you were right",
    description:
      "It says why the most tempting wrong answer is wrong. That one comes back in another question.",
  },
];

export const announcements = (_: Backend) =>
  answering(rows, { all: () => ({ announcements: ANNOUNCEMENTS }) });
