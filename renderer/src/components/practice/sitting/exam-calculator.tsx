import "./exam-calculator.css";
import { X } from "lucide-react";
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { outcomeOf } from "~/lib/practice/sitting/calculator.ts";

/** Id for the buttons that open it. */
export const CALCULATOR_ID = "exam-calculator";

const NAMES: Record<string, string> = { C: "Clear", "⌫": "Delete" };
const SIGNS: Record<string, string> = { "÷": "/", "×": "*", "−": "-" };
const CALCULATOR_KEYPAD = [..."C()÷789×456−123+0.⌫="];

/** A calculator with the four operations and parentheses. */
export function ExamCalculator({ onClose }: { onClose: () => void }) {
  const [display, setDisplay] = useState("");
  const [isOutcome, setIsOutcome] = useState(false);
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    const opener = document.activeElement as HTMLElement | null;
    panel.current?.focus();
    return () => {
      if (document.activeElement === document.body) opener?.focus();
    };
  }, []);

  function press(key: string) {
    if (key === "C") setDisplay("");
    else if (key === "⌫") setDisplay(display === "Err" ? "" : display.slice(0, -1));
    else if (key === "=") setDisplay(outcomeOf(display));
    else setDisplay((startsAnew(key) ? "" : display) + (SIGNS[key] ?? key));
    setIsOutcome(key === "=");
  }

  /** After a result, a number starts a new calculation, and a sign continues with the result. */
  const startsAnew = (key: string) => display === "Err" || (isOutcome && /[\d.(]/.test(key));

  function onKeyDown(event: KeyboardEvent) {
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    // "Close calculator" is the only button in the header.
    if (event.key === "Enter" && (event.target as Element).closest("header")) return;
    const key = { Enter: "=", Backspace: "⌫" }[event.key] ?? event.key;
    if (key === "Escape") onClose();
    else if (/^[\d.+\-*/()=⌫]$/.test(key)) press(key);
    else return;
    event.preventDefault();
  }

  return (
    <section
      ref={panel}
      id={CALCULATOR_ID}
      role="dialog"
      aria-label="Calculator"
      tabIndex={-1}
      className="exam-calculator"
      onKeyDown={onKeyDown}
    >
      <header className="flex items-center justify-between">
        <h2 className="strong">Calculator</h2>
        <IconButton icon={X} label="Close calculator" onClick={onClose} />
      </header>
      <output aria-live="polite">{display || "0"}</output>
      <div className="grid grid-cols-4 gap-1.5">
        {CALCULATOR_KEYPAD.map((key) => (
          <button key={key} type="button" aria-label={NAMES[key]} onClick={() => press(key)}>
            {key}
          </button>
        ))}
      </div>
      <p className="note">Type with the keyboard while this is focused.</p>
    </section>
  );
}
