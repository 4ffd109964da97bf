import { Link } from "~/components/link.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { Plan } from "~/lib/plan/use-plan.ts";
import { useLearningLive, useSyllabusLive } from "~/lib/use-live-features.ts";
import { CoveredSyllabi } from "./covered-syllabi.tsx";

const MAX_DUE = 5;
const MAX_COVERED = 6;

/** Shows the data that the plan is based on. */
export function PlanSummary({ plan: { due, subjects } }: { plan: Plan }) {
  const hasCards = useLearningLive();
  const hasSyllabus = useSyllabusLive();
  return (
    <aside aria-label="Plan summary" className="side-column gap-4.5">
      {hasCards && <FlashcardsDue due={due} />}
      {hasSyllabus && <SyllabusCovered subjects={subjects} />}
      <section className="px-1">
        <h2 className="strong">How this plan is made</h2>
        <p className="note">
          Topics you are forgetting come first, then syllabus topics you have not studied, then due
          flashcards. A revised topic gets a practice follow-up two days later. Work goes on your study days
          up to your daily goal. Finishing the practice, flashcards or mock closes the task for you; your own
          tasks are yours to tick.
        </p>
      </section>
    </aside>
  );
}

const FlashcardsDue = ({ due }: { due: Plan["due"] }) => (
  <section className="card">
    <h2 className="strong">Flashcards due</h2>
    {due.length === 0 ? (
      <p className="note mt-1">Nothing due.</p>
    ) : (
      <ul className="mt-1">
        {due.slice(0, MAX_DUE).map((cards) => (
          <li key={cards.subject}>
            <Link to={pathTo("flashcards", { subject: cards.subject })} className="plan-due">
              {cards.subject} <b>{cards.due}</b>
            </Link>
          </li>
        ))}
      </ul>
    )}
  </section>
);

const SyllabusCovered = ({ subjects }: { subjects: string[] }) => (
  <section className="card">
    <h2 className="strong">Syllabus covered</h2>
    <Link to={pathTo("syllabus", { filter: "todo" })} className="link">
      What haven't I studied?
    </Link>
    <CoveredSyllabi subjects={subjects} most={MAX_COVERED} />
  </section>
);
