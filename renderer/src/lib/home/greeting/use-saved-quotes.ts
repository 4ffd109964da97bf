import { stored } from "../../stored.ts";
import { useStored } from "../../use-stored.ts";

/** Most recently saved first. */
export const useSavedQuoteIds = () => useStored(stored.savedQuotes);
