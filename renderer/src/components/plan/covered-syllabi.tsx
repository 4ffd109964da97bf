import { Progress } from "~/components/progress.tsx";
import { useCoverageSummary } from "~/lib/plan/use-coverage-summary.ts";

interface CoveredSyllabiProps {
  subjects: string[];
  /** Limits the list to this many subjects, starting with the lowest coverage. */
  most?: number;
}

/** Shows how much of each subject's syllabus the student has covered. */
export function CoveredSyllabi({ subjects, most }: CoveredSyllabiProps) {
  const coverage = useCoverageSummary(subjects);
  // The coverage is still loading.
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
