import { useState } from "react";
import type { PressableProps } from "~/components/pressable.tsx";
import { CALCULATOR_ID, ExamCalculator } from "./exam-calculator.tsx";

/** The state of the calculator with the props of its button. */
export function useCalculator() {
  const [isOpen, setOpen] = useState(false);
  const button: PressableProps = {
    "aria-pressed": isOpen,
    "aria-controls": isOpen ? CALCULATOR_ID : undefined,
    onClick: () => setOpen(!isOpen),
  };
  return { button, panel: isOpen && <ExamCalculator onClose={() => setOpen(false)} /> };
}
