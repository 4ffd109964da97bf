import "./school.css";
import type { SchoolAssignment, SchoolFeed } from "#common/api/school-life.ts";
import { Each } from "~/components/each.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { assignmentState, formatDue } from "~/lib/school/assignments.ts";

export const Assignments = ({ feed }: { feed: SchoolFeed }) => (
  <ul className="surface rows mt-5">
    <Each of={feed.assignments}>{(assignment) => <Assignment assignment={assignment} />}</Each>
  </ul>
);

const ASSIGNMENT_CHIPS = {
  overdue: { label: "Overdue", tone: "wrong" },
  "due-soon": { label: "Due soon", tone: "warm" },
  upcoming: { label: "Upcoming", tone: "plain" },
  done: { label: "Submitted", tone: "right" },
} as const;

function Assignment({ assignment }: { assignment: SchoolAssignment }) {
  const { title, subject, description, due_at, points } = assignment;
  const state = assignmentState(assignment);
  const { label, tone } = ASSIGNMENT_CHIPS[state];
  return (
    <li className="school-item">
      <div className="min-w-0">
        {subject && <p className="note">{subject}</p>}
        <h2 className="strong flex flex-wrap items-center gap-x-2">
          {title} <Pill tone={tone}>{label}</Pill>
        </h2>
        {description && <p className="mt-0.5 max-w-[42em] whitespace-pre-line">{description}</p>}
        <Marking assignment={assignment} />
      </div>
      <div>
        {/* "5 days overdue" would be untrue of work that was handed in. */}
        {state !== "done" && <p className="strong">{formatDue(due_at)}</p>}
        {points !== undefined && <p className="note">{points} points</p>}
      </div>
    </li>
  );
}

/** The teacher's marks and comment. Work that was returned for another try has a comment but no score. */
function Marking({ assignment: { submission, points } }: { assignment: SchoolAssignment }) {
  const { score, feedback } = submission ?? {};
  if (score === undefined && !feedback) return null;
  return (
    <p className="mt-1 max-w-[42em]">
      {score !== undefined && (
        <b className="text-success">
          Scored {score}
          {points !== undefined && `/${points}`}
        </b>
      )}
      {score !== undefined && feedback && " — "}
      {feedback}
    </p>
  );
}
