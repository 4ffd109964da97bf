import clsx from "clsx";
import type { ReactNode } from "react";
import { Lozenge } from "./lozenge.tsx";

interface OptionProps {
  /** Its letter or number. Right and wrong options show a mark instead, and this is only read out. */
  sign: ReactNode;
  /** A "missed" option is the right one, and keeps its sign. */
  mark?: "chosen" | "right" | "missed" | "wrong" | "dim";
  children: ReactNode;
}

interface OptionButtonProps extends OptionProps {
  /** Of checkboxes, several can be chosen. */
  role?: "radio" | "checkbox";
  isChosen: boolean;
  disabled: boolean;
  onChoose: () => void;
}

/** An option of a question, to be chosen. */
export function OptionButton(props: OptionButtonProps) {
  const { role = "radio", isChosen, disabled, onChoose, ...option } = props;
  // Not an <input>: the arrow keys move between questions, and would change its answer.
  const choice = { role, "aria-checked": isChosen };
  return (
    <button type="button" {...choice} disabled={disabled} className={lookOf(option)} onClick={onChoose}>
      <Content {...option} isSquare={role === "checkbox"} />
    </button>
  );
}

/** An option in a list that is there to be read. */
export const OptionItem = (option: OptionProps) => (
  <li className={lookOf(option)}>
    <Content {...option} />
  </li>
);

const lookOf = ({ mark }: OptionProps) => clsx("option", mark === "missed" ? "right" : mark);

const Content = ({ sign, mark, isSquare, children }: OptionProps & { isSquare?: boolean }) => (
  <>
    <Lozenge
      state={mark === "missed" || mark === "dim" ? undefined : mark}
      className={clsx(mark === "missed" && "right", isSquare && "square")}
    >
      {sign}
    </Lozenge>
    <span className="min-w-0 flex-1">{children}</span>
  </>
);
