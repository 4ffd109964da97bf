import clsx from "clsx";
import type { ReactNode } from "react";
import { Lozenge } from "./lozenge.tsx";

interface OptionProps {
  /**
   * The option's letter or number. Right and wrong options show an icon instead; the letter is then for screen
   * readers only.
   */
  sign: ReactNode;
  /** Shows the sign in right and wrong options too. */
  keepsSign?: boolean;
  mark?: "chosen" | "right" | "wrong" | "dim";
  children: ReactNode;
}

interface OptionButtonProps extends OptionProps {
  /** Use "checkbox" if several options can be chosen. */
  role?: "radio" | "checkbox";
  isChosen: boolean;
  disabled: boolean;
  onChoose: () => void;
}

/** An option that the student can choose. */
export function OptionButton(props: OptionButtonProps) {
  const { role = "radio", isChosen, disabled, onChoose, ...option } = props;
  // Not an `<input>`, because the arrow keys move between questions and would change a radio button's value.
  const choice = { role, "aria-checked": isChosen };
  return (
    <button type="button" {...choice} disabled={disabled} className={lookOf(option)} onClick={onChoose}>
      <Content {...option} isSquare={role === "checkbox"} />
    </button>
  );
}

/** A read-only option, for reviews. */
export const OptionItem = (option: OptionProps) => (
  <li className={lookOf(option)}>
    <Content {...option} />
  </li>
);

const lookOf = ({ mark }: OptionProps) => clsx("option", mark);

const Content = ({ sign, keepsSign, mark, isSquare, children }: OptionProps & { isSquare?: boolean }) => (
  <>
    <Lozenge
      state={keepsSign || mark === "dim" ? undefined : mark}
      className={clsx(keepsSign && mark, isSquare && "square")}
    >
      {sign}
    </Lozenge>
    <span className="min-w-0 flex-1">{children}</span>
  </>
);
