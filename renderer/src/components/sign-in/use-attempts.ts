import { useEffect, useRef } from "react";

/**
 * Tells a page's sign-ins when the student has given them up: by leaving the page, by beginning another one, or with
 * `giveUp`. Each one gets its signal from `begin`.
 */
export function useAttempts() {
  const latest = useRef<AbortController>(null);
  const giveUp = () => latest.current?.abort();

  useEffect(() => () => latest.current?.abort(), []);

  function begin() {
    giveUp();
    latest.current = new AbortController();
    return latest.current.signal;
  }
  return { begin, giveUp };
}
