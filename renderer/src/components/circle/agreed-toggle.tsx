import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { touchCircle } from "~/lib/circle/circle-changed.ts";
import { useCircleWrite } from "~/lib/circle/use-circle-write.ts";

interface AgreedToggleProps {
  isOn: boolean;
  /** What the button says now. */
  children: string;
  send: (on: boolean) => Promise<unknown>;
  onAgreed: (on: boolean) => void;
}

/** Takes part in something that others count too, so it changes only once the server has agreed. */
export function AgreedToggle({ isOn, children, send, onAgreed }: AgreedToggleProps) {
  const write = useCircleWrite();
  const [isUnderWay, setUnderWay] = useState(false);

  async function change() {
    setUnderWay(true);
    const sent = await write(() => send(!isOn), {
      otherwise: "That didn't go through. Try again.",
      joinFirst: true,
    });
    if (sent) {
      onAgreed(!isOn);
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
