const LETTERS = "ABCD";

/** A picture made of answer-sheet bubbles: eight rows of eight, with "#" for pencil and "o" for yellow. */
export const AnswerSheet = ({ picture }: { picture: string }) => (
  <div aria-hidden className="answer-sheet">
    {[...picture.replaceAll(/\s/g, "")].map((mark, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the bubbles never move
      <i key={place} className={mark === "#" ? "pencil" : mark === "o" ? "lamp" : undefined}>
        {LETTERS[place % 4]}
      </i>
    ))}
  </div>
);
