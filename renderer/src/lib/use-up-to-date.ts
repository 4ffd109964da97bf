import { useEffect, useState } from "react";

/**
 * What `read` answers, asked again at each of these events of the window and, where wanted, every so often.
 * Hand in the same function and the same list each time.
 */
export function useUpToDate<Value>(read: () => Value, occasions: readonly string[], everyMs?: number) {
  const [value, setValue] = useState(read);
  useEffect(() => {
    const update = () => setValue(read());
    const timer = everyMs === undefined ? undefined : setInterval(update, everyMs);
    for (const occasion of occasions) window.addEventListener(occasion, update);
    return () => {
      clearInterval(timer);
      for (const occasion of occasions) window.removeEventListener(occasion, update);
    };
  }, [read, occasions, everyMs]);
  return value;
}
