import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";

/** Most recently saved first. */
export const useSavedQuoteIds = () => useStored(stored.savedQuotes);
