import { useState } from "react";

export type Work = ReturnType<typeof useWork>;

/** For buttons of which only one may work at a time. */
export function useWork() {
  const [running, setRunning] = useState<string>();
  return {
    isRunning: running !== undefined,
    /** Lets the button of this name work, and the others wait. */
    async run(name: string, work: () => Promise<unknown>) {
      setRunning(name);
      try {
        await work();
      } finally {
        setRunning(undefined);
      }
    },
    /** How the button of this name stands, and what it says while it works. */
    stateOf: (name: string, words: string) =>
      running === name ? { busy: words } : { disabled: running !== undefined },
  };
}
