import { useQuery } from "@tanstack/react-query";
import { Progress } from "~/components/progress.tsx";
import { getCoverageSummary } from "~/lib/plan/syllabus-coverage.ts";

export function SyllabusCoverage({ subjects }: { subjects: string[] }) {
  const { data: coverage = [], isPending } = useQuery({
    queryKey: ["syllabus-coverage", subjects],
    queryFn: () => getCoverageSummary(subjects),
    staleTime: 0,
  });
  return (
    <section aria-label="Syllabus covered" className="card">
      <h2 className="lead">Syllabus covered</h2>
      {coverage.length === 0 && !isPending && (
        <p className="note mt-1">Install a subject with a syllabus to track coverage.</p>
      )}
      <ul className="mt-2 grid gap-3.5">
        {coverage.map(({ subject, covered, total, percent }) => (
          <li key={subject}>
            <p className="mb-1 flex items-baseline justify-between gap-3">
              <span className="truncate">{subject}</span>
              <span className="note tabular-nums">
                {covered}/{total}
              </span>
            </p>
            <Progress label={`${subject}: syllabus covered`} value={percent} />
          </li>
        ))}
      </ul>
    </section>
  );
}
