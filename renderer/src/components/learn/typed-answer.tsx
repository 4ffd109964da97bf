import clsx from "clsx";

interface TypedAnswerProps {
  text: string;
  unit?: string;
  marked?: { correct: boolean };
  autoFocus?: boolean;
  onChange: (text: string) => void;
  /** Called for Enter, unless the page handles that key. */
  onSubmit?: () => void;
}

/** A number or a few words. */
export const TypedAnswer = ({ text, unit, marked, autoFocus, onChange, onSubmit }: TypedAnswerProps) => (
  <form
    className="typed-answer"
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit?.();
    }}
  >
    <input
      aria-label="Your answer"
      autoComplete="off"
      spellCheck={false}
      value={text}
      // biome-ignore lint/a11y/noAutofocus: set only where typing is the student's sole task
      autoFocus={autoFocus}
      disabled={marked !== undefined}
      className={clsx("input", marked && (marked.correct ? "right" : "wrong"))}
      onChange={(event) => onChange(event.target.value)}
    />
    {unit && <span>{unit}</span>}
  </form>
);
