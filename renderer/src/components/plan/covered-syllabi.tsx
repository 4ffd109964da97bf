import { useQuery } from "@tanstack/react-query";
import { Progress } from "~/components/progress.tsx";
import { getCoverageSummary } from "~/lib/plan/syllabus-coverage.ts";

interface CoveredSyllabiProps {
  subjects: string[];
  /** Limits the list to this many subjects, starting with the lowest coverage. */
  most?: number;
}

/** Shows how much of each subject's syllabus the student has covered. */
export function CoveredSyllabi({ subjects, most }: CoveredSyllabiProps) {
  const { data: coverage } = useQuery({
    queryKey: ["syllabus-coverage", subjects],
    queryFn: () => getCoverageSummary(subjects),
    staleTime: 0,
  });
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
