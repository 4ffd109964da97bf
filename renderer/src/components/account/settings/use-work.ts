import { useState } from "react";

export type Work = ReturnType<typeof useWork>;

/** Tracks which button of a group is working, so that the others can be disabled meanwhile. */
export function useWork() {
  const [running, setRunning] = useState<string>();
  return {
    isRunning: running !== undefined,
    /** Runs `work` for the button with this name. */
    async run(name: string, work: () => Promise<unknown>) {
      setRunning(name);
      try {
        await work();
      } finally {
        setRunning(undefined);
      }
    },
    /**
     * Returns the props of the button with this name: disabled while another one works, busy while it works itself.
     */
    stateOf: (name: string, words: string) =>
      running === name ? { busy: words } : { disabled: running !== undefined },
  };
}
