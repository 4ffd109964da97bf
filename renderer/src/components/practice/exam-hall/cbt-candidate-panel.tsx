import { candidateName, initialsOf } from "~/lib/practice/sitting/candidate.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { currentQuestions, currentSubject } from "~/lib/practice/sitting/sitting.ts";
import { isAnswered } from "~/lib/practice/stored-question.ts";
import { getUser } from "~/lib/session/session.ts";
import { useCounts, usePlayer } from "../sitting/use-player.ts";
import { KeyHelpTable } from "./key-help-table.tsx";

/** The candidate and their progress; hidden in narrow windows. */
export function CbtCandidatePanel({ player }: { player: Player }) {
  const name = candidateName(getUser());
  const subject = usePlayer(player, ({ sitting }) => currentSubject(sitting)?.name);
  const questions = usePlayer(player, ({ sitting }) => currentQuestions(sitting));
  const { answered, total } = useCounts(player);
  return (
    <aside aria-label="Candidate" className="candidate">
      <div className="flex items-center gap-3">
        <span aria-hidden className="initials">
          {initialsOf(name)}
        </span>
        <div className="min-w-0">
          <p className="strong break-words">{name}</p>
          <p className="note">UTME practice</p>
        </div>
      </div>
      <dl>
        <div>
          <dt>Attempted in {subject}</dt>
          <dd>
            {questions.filter(isAnswered).length} of {questions.length}
          </dd>
        </div>
        <div>
          <dt>Attempted in all</dt>
          <dd>
            {answered} of {total}
          </dd>
        </div>
      </dl>
      <h2 className="label mb-2.5">Keys</h2>
      <KeyHelpTable />
    </aside>
  );
}
