import { useEffect, useState } from "react";

/** A list on this computer, as it was when the page was opened. One that can't be read is empty. */
export function useAsOpened<Entry>(read: () => Promise<Entry[]>) {
  const [list, setList] = useState<Entry[]>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what changes meanwhile must not move under the student
  useEffect(() => {
    let isShown = true;
    read()
      .catch(() => [])
      .then((entries) => isShown && setList(entries));
    return () => {
      isShown = false;
    };
  }, []);
  return list;
}
