import { useEffect, useState } from "react";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { correctMistakes, latestFirst, listMistakes, mistakeCount } from "./mistake-ledger.ts";

/** Returns the student's open mistakes, latest first. */
export function useMistakes() {
  // Creates the ledger if there is none. A full storage may refuse it, so keep the list.
  const [first] = useState(listMistakes);
  const ledger = useStored(stored.mistakeLedger);
  useEffect(() => void correctMistakes(), []);
  return ledger ? latestFirst(ledger) : first;
}

export function useMistakeCount() {
  useStored(stored.mistakeLedger);
  return mistakeCount();
}
