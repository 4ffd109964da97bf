import { dayInWords } from "#common/calendar-days.ts";
import { getExamInfo } from "~/lib/plan/exam-info.ts";
import { useToday } from "~/lib/use-clock.ts";

export function YourExam() {
  const exam = getExamInfo(useToday());
  if (!exam) return null;
  return (
    <section aria-label="Your exam" className="card flex items-center justify-between gap-4">
      <div className="min-w-0">
        <p className="note">Your exam</p>
        <h2 className="lead">{exam.name}</h2>
        <p className="note">{dayInWords(exam.date)}</p>
      </div>
      <p className="text-center">
        <span className="figure block text-primary">{Math.max(0, exam.days)}</span>
        <span className="note">days</span>
      </p>
    </section>
  );
}
