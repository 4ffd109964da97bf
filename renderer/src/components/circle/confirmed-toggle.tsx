import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { touchCircle } from "~/lib/circle/circle-changed.ts";
import { useCircleWrite } from "~/lib/circle/use-circle-write.ts";

interface ConfirmedToggleProps {
  isOn: boolean;
  /** The button's label. */
  children: string;
  send: (on: boolean) => Promise<unknown>;
  onConfirmed: (on: boolean) => void;
}

/** A toggle that changes only after the server has confirmed it, because other students see the result. */
export function ConfirmedToggle({ isOn, children, send, onConfirmed }: ConfirmedToggleProps) {
  const write = useCircleWrite();
  const [isUnderWay, setUnderWay] = useState(false);

  async function change() {
    setUnderWay(true);
    const sent = await write(() => send(!isOn), {
      fallbackMessage: "That didn't go through. Try again.",
      joinFirst: true,
    });
    if (sent) {
      onConfirmed(!isOn);
      touchCircle();
    }
    setUnderWay(false);
  }
  return (
    <Action
      compact
      kind={isOn ? "secondary" : "primary"}
      aria-pressed={isOn}
      busy={isUnderWay && children}
      onClick={change}
    >
      {children}
    </Action>
  );
}
