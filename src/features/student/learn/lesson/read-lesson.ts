import { isRecord } from "#common/is-record.ts";
import { textOf } from "~/lib/lessons/activity-answers.ts";
import { readItem } from "~/lib/lessons/item-kinds.ts";

export function readLesson(sent: unknown) {
  const { id, subject, level, title, items }: Record<string, unknown> = isRecord(sent) ? sent : {};
  return {
    id: textOf(id),
    subject: textOf(subject),
    level: textOf(level),
    title: textOf(title),
    items: Array.isArray(items) ? items.map(readItem) : [],
  };
}

export type Lesson = ReturnType<typeof readLesson>;
