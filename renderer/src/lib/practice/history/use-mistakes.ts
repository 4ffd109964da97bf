import { useEffect, useState } from "react";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { correctMistakes, latestFirst, listMistakes } from "./mistake-ledger.ts";

/** What the student has not yet got right, latest mistake first. */
export function useMistakes() {
  // The first reader of all fills the ledger; a full storage may refuse it.
  const [first] = useState(listMistakes);
  const ledger = useStored(stored.mistakeLedger);
  useEffect(() => void correctMistakes(), []);
  return ledger ? latestFirst(ledger) : first;
}
