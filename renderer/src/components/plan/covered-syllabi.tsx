import { Progress } from "~/components/progress.tsx";
import { useCoverageSummary } from "~/lib/plan/use-coverage-summary.ts";

interface CoveredSyllabiProps {
  subjects: string[];
  /** The least covered ones, when not all have room. */
  most?: number;
}

/** How far the student is through each subject's syllabus. */
export function CoveredSyllabi({ subjects, most }: CoveredSyllabiProps) {
  const coverage = useCoverageSummary(subjects);
  // Until it is known there is nothing to say.
  if (!coverage) return null;
  if (coverage.length === 0) {
    return <p className="note mt-2">Install a subject with a syllabus to track coverage.</p>;
  }
  return (
    <ul className="mt-3 grid gap-3">
      {coverage.slice(0, most).map(({ subject, percent, covered, total }) => (
        <li key={subject}>
          <p className="mb-1 flex items-baseline justify-between gap-3">
            {subject}
            <span className="note tabular-nums">
              {covered}/{total}
            </span>
          </p>
          <Progress value={percent} label={`${subject} coverage`} />
        </li>
      ))}
    </ul>
  );
}
