import clsx from "clsx";
import type { ResultQuestion, TestResult } from "~/lib/practice/results.ts";
import { type AnswerStatus, getAnswerStatus } from "~/lib/practice/stored-question.ts";

interface Mark {
  subject: string;
  index: number;
  status: AnswerStatus;
}

interface MarksGridProps {
  result: TestResult;
  questions: ResultQuestion[];
  onOpen: (index: number) => void;
}

/** Above this number, questions are grouped by subject even if there is only one. */
const MAX_UNNAMED = 60;

/** All questions as numbered cells. An older result without its questions has only the subjects' scores. */
export function MarksGrid({ result: { subjects }, questions, onOpen }: MarksGridProps) {
  const marks = questions.map(({ subName, q }, index) => ({
    subject: subName,
    index,
    status: getAnswerStatus(q),
  }));
  const isGrouped = subjects.length > 1 || marks.length > MAX_UNNAMED;
  if (marks.length === 0 && !isGrouped) return null;
  return (
    <section
      aria-label={marks.length > 0 ? "Marks, question by question" : "Marks by subject"}
      className="card grid gap-4"
    >
      {isGrouped ? (
        subjects.map(({ name, correct, total }) => (
          <div key={name}>
            <h3 className="label mb-2 flex justify-between">
              {name}
              <span className="tabular-nums">
                {correct} <span className="text-muted-foreground">/ {total}</span>
              </span>
            </h3>
            <Squares marks={marks.filter(({ subject }) => subject === name)} onOpen={onOpen} isDense />
          </div>
        ))
      ) : (
        <Squares marks={marks} onOpen={onOpen} />
      )}
    </section>
  );
}

const WORDS = { correct: "right", wrong: "wrong", unanswered: "skipped" };

interface SquaresProps {
  marks: Mark[];
  onOpen: (index: number) => void;
  isDense?: boolean;
}

const Squares = ({ marks, onOpen, isDense }: SquaresProps) => (
  <div className={clsx("marks", isDense && "dense")}>
    {marks.map(({ index, status }) => {
      const name = `Question ${index + 1}, ${WORDS[status]}`;
      return (
        <button
          key={index}
          type="button"
          aria-label={`${name}. Open it`}
          title={name}
          className={status}
          onClick={() => onOpen(index)}
        >
          {index + 1}
        </button>
      );
    })}
  </div>
);
