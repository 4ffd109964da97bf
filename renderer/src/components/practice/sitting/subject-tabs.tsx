import type { Player } from "~/lib/practice/sitting/player.ts";
import { isAnswered } from "~/lib/practice/stored-question.ts";
import { usePlayer } from "./use-player.ts";

/** The subjects of the test, each with how much of it is answered. */
export function SubjectTabs({ player }: { player: Player }) {
  const subjects = usePlayer(player, ({ sitting }) => sitting.subjects);
  const questions = usePlayer(player, ({ sitting }) => sitting.questions);
  const current = usePlayer(player, ({ sitting }) => sitting.position.subIdx);
  if (subjects.length < 2) return null;
  return (
    <nav aria-label="Subjects" className="subject-tabs">
      {subjects.map(({ id, name, count }, subIdx) => (
        <button
          key={id}
          type="button"
          aria-current={subIdx === current || undefined}
          onClick={() => player.goToQuestion(subIdx, 0)}
        >
          {name}{" "}
          <span>
            {questions[id]?.filter(isAnswered).length}/{count}
          </span>
        </button>
      ))}
    </nav>
  );
}
