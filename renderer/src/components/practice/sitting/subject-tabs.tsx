import type { FocusEvent, ReactNode } from "react";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { isAnswered } from "~/lib/practice/stored-question.ts";
import type { RunSubject } from "~/lib/practice/test-session.ts";
import { usePlayer } from "./use-player.ts";

/** Tabs for a test with several subjects, each with the number of answers. */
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
  /** Shown after a subject's name. */
  children?: (subject: RunSubject) => ReactNode;
}

/** A button for each subject, which opens its first question. */
export function SubjectBar({ player, children }: SubjectBarProps) {
  const subjects = usePlayer(player, ({ sitting }) => sitting.subjects);
  const current = usePlayer(player, ({ sitting }) => sitting.position.subIdx);
  return (
    <nav aria-label="Subjects" className="subject-tabs">
      {subjects.map((subject, subIdx) => (
        <button
          key={subject.id}
          ref={subIdx === current ? keepInView : undefined}
          type="button"
          aria-current={subIdx === current || undefined}
          onClick={() => player.goToQuestion(subIdx, 0)}
          onFocus={revealFocused}
        >
          {subject.name} {children?.(subject)}
        </button>
      ))}
    </nav>
  );
}

/** For the `ref` of the chosen button: scrolls it into view if the window is too narrow for all, or becomes so. */
export function keepInView(button: Element | null) {
  const revealButton = () => reveal(button);
  revealButton();
  window.addEventListener("resize", revealButton);
  return () => window.removeEventListener("resize", revealButton);
}

const reveal = (button: Element | null) => button?.scrollIntoView({ block: "nearest", inline: "nearest" });

/** Browsers don't scroll to a button of which a part is visible. After a mouse press, moving it would lose the click. */
function revealFocused({ currentTarget }: FocusEvent) {
  if (currentTarget.matches(":focus-visible")) reveal(currentTarget);
}
