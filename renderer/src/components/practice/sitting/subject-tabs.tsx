import { type ReactNode, useEffect, useRef } from "react";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { isAnswered } from "~/lib/practice/stored-question.ts";
import type { RunSubject } from "~/lib/practice/test-session.ts";
import { usePlayer } from "./use-player.ts";

/** The subjects of a test that has several, each with how much of it is answered. */
export function SubjectTabs({ player }: { player: Player }) {
  const questions = usePlayer(player, ({ sitting }) => sitting.questions);
  const hasSeveral = usePlayer(player, ({ sitting }) => sitting.subjects.length > 1);
  return (
    hasSeveral && (
      <SubjectBar player={player}>
        {({ id, count }) => (
          <span>
            {questions[id]?.filter(isAnswered).length}/{count}
          </span>
        )}
      </SubjectBar>
    )
  );
}

interface SubjectBarProps {
  player: Player;
  /** What stands after a subject's name. */
  children?: (subject: RunSubject) => ReactNode;
}

/** Leads to the first question of each subject. */
export function SubjectBar({ player, children }: SubjectBarProps) {
  const subjects = usePlayer(player, ({ sitting }) => sitting.subjects);
  const current = usePlayer(player, ({ sitting }) => sitting.position.subIdx);
  const button = useRef<HTMLButtonElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another subject has another button
  useEffect(() => {
    // In a narrow window not all of them are in sight.
    button.current?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [current]);
  return (
    <nav aria-label="Subjects" className="subject-tabs">
      {subjects.map((subject, subIdx) => (
        <button
          key={subject.id}
          ref={subIdx === current ? button : undefined}
          type="button"
          aria-current={subIdx === current || undefined}
          onClick={() => player.goToQuestion(subIdx, 0)}
        >
          {subject.name} {children?.(subject)}
        </button>
      ))}
    </nav>
  );
}
