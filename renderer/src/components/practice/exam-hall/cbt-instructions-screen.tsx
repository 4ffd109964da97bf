import { ArrowRight } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "~/components/action.tsx";
import { Lozenge } from "~/components/lozenge.tsx";
import { candidateName, initialsOf } from "~/lib/practice/sitting/candidate.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { letterOf, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { getUser } from "~/lib/session/session.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { useCounts, usePlayer } from "../sitting/use-player.ts";
import { KeyHelpTable } from "./key-help-table.tsx";

/** The instructions before the clock starts. */
export function CbtInstructionsScreen({ player }: { player: Player }) {
  const { answered, total } = useCounts(player);
  const lastLetter = usePlayer(player, ({ sitting }) =>
    lastLetterIn(Object.values(sitting.questions).flat()),
  );
  return (
    <main className="exam-hall instructions">
      <header>
        <h1 className="lead flex-1">Vazuzevu · UTME practice CBT</h1>
        <Action kind="quiet" compact onClick={player.saveAndExit}>
          Leave
        </Action>
      </header>
      <div className="hall-sections">
        <CandidateDetails player={player} total={total} />
        <section aria-labelledby="exam-instructions">
          <h2 id="exam-instructions" className="title mb-3.5">
            Examination instructions
          </h2>
          <ol className="grid gap-3.5">
            {instructions(total, lastLetter).map((instruction, place) => (
              <li key={instruction} className="flex gap-3.5">
                <Lozenge>{place + 1}</Lozenge>
                {instruction}
              </li>
            ))}
          </ol>
        </section>
        <section aria-labelledby="exam-keys">
          <h2 id="exam-keys" className="lead mb-3.5">
            Keyboard usage
          </h2>
          <KeyHelpTable />
        </section>
      </div>
      <footer>
        <p className="note flex-1">
          A Vazuzevu practice exam laid out like the JAMB CBT. It is not the JAMB examination software.
        </p>
        <Action autoFocus className="min-w-56" onClick={player.startExam}>
          {answered > 0 ? "Return to exam" : "Start exam"} <ArrowRight size={19} />
        </Action>
      </footer>
    </main>
  );
}

/** Some papers have questions with five options. */
const lastLetterIn = (questions: StoredQuestion[]) =>
  letterOf(Math.max(4, ...questions.map(({ options }) => options.length)) - 1).toUpperCase();

const instructions = (total: number, lastLetter: string) => [
  `Answer all ${total} questions. Each question has options lettered A to ${lastLetter}; choose one by clicking it or pressing its letter.`,
  "Your answer is saved as you choose it. You can change it until you submit.",
  "Move between questions with Next and Previous, the question numbers, or the keys N and P.",
  "Use the subject buttons along the top to move between subjects.",
  "The clock starts when you press Start exam and does not stop — not even if you close the app. When it reaches zero your answers are submitted automatically.",
  "To finish early press S, then Y to confirm. Pressed S by mistake? Press R to return. Once submitted, you cannot go back.",
];

function CandidateDetails({ player, total }: { player: Player; total: number }) {
  const name = candidateName(getUser());
  const subjects = usePlayer(player, ({ sitting }) => sitting.subjects);
  const minutes = usePlayer(player, ({ sitting }) => Math.round(sitting.remainingSeconds / 60));
  return (
    <section aria-labelledby="exam-candidate" className="paper self-start">
      <header>
        <h2 id="exam-candidate" className="label text-band-muted">
          Candidate details
        </h2>
        <div className="mt-3 flex items-center gap-3.5">
          <span aria-hidden className="initials">
            {initialsOf(name)}
          </span>
          <p className="min-w-0">
            <span className="note block">Name</span>
            <span className={`lead break-words ${titleFace(name)}`}>{name}</span>
          </p>
        </div>
      </header>
      <dl>
        <Detail name="Examination">UTME (practice)</Detail>
        <Detail name="Duration">{minutes} minutes</Detail>
        <Detail name="Questions">{total}</Detail>
      </dl>
      <h3 className="label border-t px-5 pt-3.5">Subject combination</h3>
      <dl>
        {subjects.map(({ id, name, count }) => (
          <Detail key={id} name={name}>
            {count}
          </Detail>
        ))}
      </dl>
    </section>
  );
}

const Detail = ({ name, children }: { name: string; children: ReactNode }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);
