import clsx from "clsx";

interface TypedAnswerProps {
  text: string;
  unit?: string;
  marked?: { correct: boolean };
  onChange: (text: string) => void;
  onSubmit: () => void;
}

/** A number or a few words. */
export const TypedAnswer = ({ text, unit, marked, onChange, onSubmit }: TypedAnswerProps) => (
  <form
    className="typed-answer"
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit();
    }}
  >
    <input
      aria-label="Your answer"
      autoComplete="off"
      spellCheck={false}
      value={text}
      disabled={marked !== undefined}
      className={clsx("input", marked && (marked.correct ? "right" : "wrong"))}
      onChange={(event) => onChange(event.target.value)}
    />
    {unit && <span>{unit}</span>}
  </form>
);
