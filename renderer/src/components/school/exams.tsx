import "./school.css";
import type { SchoolExam, SchoolFeed } from "#common/api/school-life.ts";
import { Each } from "~/components/each.tsx";
import { Pill } from "~/components/page-kit.tsx";

export const Exams = ({ feed }: { feed: SchoolFeed }) => (
  <ul className="surface rows mt-5">
    <Each of={feed.exams}>
      {(exam) => (
        <li className="school-item">
          <div className="min-w-0">
            <h2 className="strong">{exam.title}</h2>
            <p className="note">{whatItIs(exam)}</p>
            {exam.instructions && (
              <p className="mt-0.5 max-w-[42em] whitespace-pre-line">{exam.instructions}</p>
            )}
          </div>
          <HowItStands exam={exam} />
        </li>
      )}
    </Each>
  </ul>
);

function whatItIs({ duration_mins, exam_body, subjects }: SchoolExam) {
  const names = subjects.map((subject) => (typeof subject === "string" ? subject : subject.name));
  return [duration_mins !== undefined && `${duration_mins} min`, exam_body?.toUpperCase(), names.join(", ")]
    .filter(Boolean)
    .join(" · ");
}

function HowItStands({ exam: { attempt, opens_at } }: { exam: SchoolExam }) {
  if (attempt?.submitted_at) {
    const { score, total = "?" } = attempt;
    return <Pill tone="right">{score === undefined ? "Submitted" : `Scored ${score}/${total}`}</Pill>;
  }
  const isOpen = !(Date.parse(opens_at ?? "") > Date.now());
  return <Pill tone="blue">{isOpen ? "Open" : "Not open yet"}</Pill>;
}
