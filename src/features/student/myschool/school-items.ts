import type { SchoolAssignment, SchoolExam, SchoolFeed } from "#common/api/school-life.ts";
import { britishDate } from "#common/dates-and-numbers.ts";
import { percentOf } from "#common/percent-of.ts";
import { type Child, el, icon } from "../../../core/element.ts";
import { outsideLink } from "../../../shared/components/ui/outside-link.ts";
import { dueLabel, isHandedIn, markLabel } from "./homework.ts";

export const section = (title: string, empty: string, items: HTMLElement[]) =>
  el(
    "section",
    { className: "section" },
    el("h2", { className: "lead" }, title),
    items.length > 0 ? el("ul", { className: "rows" }, items) : el("p", { className: "note" }, empty),
  );

export function homework(assignment: SchoolAssignment, onHandIn: () => void) {
  const { title, subject, description, due_at, submission } = assignment;
  const isDone = isHandedIn(assignment);
  const due = dueLabel(due_at, Date.now());
  const state = isDone
    ? markLabel(assignment)
    : el("span", { className: due.isLate ? "late" : "" }, due.text);
  return item(
    title,
    [subject && `${subject} · `, state],
    [description && asTyped(description), submission?.feedback && asTyped(`Teacher: ${submission.feedback}`)],
    isDone
      ? el("span", { className: "pill right" }, "Done")
      : el("button", { className: "action compact", onclick: onHandIn }, "Hand in"),
  );
}

export function exam({ title, subjects, duration_mins, exam_body, closes_at, attempt }: SchoolExam) {
  const count = subjects.reduce(
    (sum, subject) => sum + (typeof subject === "string" ? 0 : (subject.count ?? 0)),
    0,
  );
  const isSat = attempt?.status === "submitted";
  const { score, total } = attempt ?? {};
  // Theory papers are marked by a teacher, so the score may still be missing.
  const share = score !== undefined && total ? `${percentOf(score, total)}%` : "";
  const facts = [
    `${count} questions`,
    duration_mins !== undefined && `${duration_mins} minutes`,
    exam_body?.toUpperCase(),
    closes_at && `closes ${calendarDate(closes_at)}`,
  ];
  return item(
    title,
    facts.filter(Boolean).join(" · "),
    isSat
      ? share && el("p", {}, `You scored ${share}`)
      : el("p", {}, "Open the Vazuzevu app on your phone to sit this paper."),
    isSat && el("span", { className: "pill right" }, share || "Done"),
  );
}

export const notice = ({ title, body = "", published_at }: SchoolFeed["announcements"][number]) =>
  item(title, calendarDate(published_at), asTyped(body));

export const material = ({ title, description, kind, body = "", url }: SchoolFeed["materials"][number]) =>
  item(
    title,
    description,
    kind === "note"
      ? asTyped(body)
      : url && el("p", {}, outsideLink(url, "Open link (needs internet) ", icon("external-link"))),
  );

/** Shows a teacher's text with its line breaks. */
const asTyped = (text: string) => el("p", { className: "lines" }, text);

const item = (title: string | undefined, facts: Child, text: Child, beside?: Child) =>
  el(
    "li",
    {},
    el(
      "div",
      { className: "grow" },
      el("h3", { className: "strong" }, title),
      el("p", { className: "note" }, facts),
      text,
    ),
    beside,
  );

/** Returns a date such as "5 Mar 2025", or an empty string if it is invalid. */
function calendarDate(moment = "") {
  const date = new Date(moment);
  if (Number.isNaN(date.getTime())) return "";
  return britishDate(date, { day: "numeric", month: "short", year: "numeric" });
}
