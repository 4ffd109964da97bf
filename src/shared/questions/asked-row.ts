import type { AskedRow } from "~/lib/practice/stored-question.ts";
import type { LegacyQuestionRow } from "../../core/db/rows.ts";
import { applySpans } from "./apply-spans.ts";

/** Converts a question from these pages' question bank client to the form that tests use. */
export const askedRowOf = ({ group, ...row }: LegacyQuestionRow): AskedRow => ({
  id: row.id,
  subject: row.subject,
  year: row.year,
  examType: row.exam_type,
  questionText: applySpans(row.question_text, row.text_spans),
  options: row.options,
  correctAnswer: row.correct_answer,
  explanation: row.explanation,
  imageUrl: row.image_url,
  skillId: row.skill_id,
  topic: row.topic,
  groupId: row.group_id,
  clozeGap: row.cloze_gap,
  group: group && {
    id: group.id,
    kind: group.kind,
    instructions: group.instructions,
    body: applySpans(group.body, group.body_spans),
    imageUrl: group.image_url,
  },
});
