import {
  CirclePlay,
  FlaskConical,
  GraduationCap,
  Layers,
  type LucideIcon,
  Map as MapIcon,
  NotebookText,
  Presentation,
  Sparkles,
} from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { RowSkeleton, Section } from "~/components/page-kit.tsx";
import { subjectColours } from "~/components/subject-dot.tsx";
import { syllabusLive } from "~/lib/flags.ts";
import { countLine, type StudyTool, studyTools } from "~/lib/library/study-tools.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { subjectSlugOf } from "~/lib/subjects/subject-names.ts";
import { getSyncedLessons, getSyncedPracticals } from "~/lib/subjects/synced-content.ts";
import { useSubjectCatalog } from "~/lib/use-question-bank.ts";

const ICONS: Record<StudyTool["id"], LucideIcon> = {
  path: GraduationCap,
  notes: NotebookText,
  videos: CirclePlay,
  flashcards: Layers,
  syllabus: MapIcon,
  explainers: Presentation,
  practicals: FlaskConical,
  tutor: Sparkles,
};

export function StudyTools({ subject }: { subject: string }) {
  const { data: counts, isLoading } = useSubjectCatalog(subject);
  const slug = subjectSlugOf(subject);
  const tools = studyTools(subject, {
    counts,
    lessons: getSyncedLessons(slug).length,
    practicals: getSyncedPracticals(slug).length,
    isSyllabusLive: syllabusLive(),
  });
  const missing = tools.filter(({ count }) => count === 0);

  return (
    <Section title="Study tools">
      {isLoading ? (
        <RowSkeleton rows={6} />
      ) : (
        <ul className="subject grid gap-3.5 sm:grid-cols-2" style={subjectColours(subject)}>
          {tools
            .filter(({ count }) => count !== 0)
            .map((tool) => (
              <li key={tool.id} className="surface rows">
                <Tool tool={tool} />
              </li>
            ))}
        </ul>
      )}
      {!isLoading && missing.length > 0 && (
        <p className="note mt-3.5 flex flex-wrap items-center gap-x-3 px-1">
          Not published for {subject} yet: {missing.map(({ label }) => label).join(", ")}.
          <Action kind="quiet" compact href={pathTo("subject-manager")}>
            Check for updates
          </Action>
        </p>
      )}
    </Section>
  );
}

function Tool({ tool }: { tool: StudyTool }) {
  const Icon = ICONS[tool.id];
  const count = countLine(tool);
  return (
    <Link to={tool.href} className="row h-full">
      <span className="grid size-11 flex-none place-items-center rounded-control bg-subject-tint text-subject">
        <Icon size={22} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline justify-between gap-3">
          <span className="strong">{tool.label}</span>
          {count && <span className="note flex-none">{count}</span>}
        </span>
        <span className="note block">{tool.what}</span>
      </span>
    </Link>
  );
}
