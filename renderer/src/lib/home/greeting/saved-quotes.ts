import { WEBSITE } from "#common/settings.ts";
import { stored } from "~/lib/storage/stored.ts";
import { events } from "../../events.ts";
import type { Quotation } from "./quotations.ts";

/** Saves the quotation, or removes it if it was saved. Returns true if it is saved afterwards. */
export function toggleSavedQuote(id: string) {
  const saved = stored.savedQuotes.read();
  const isSaved = saved.includes(id);
  const next = isSaved ? saved.filter((other) => other !== id) : [id, ...saved];
  if (!stored.savedQuotes.write(next)) return isSaved;
  events.savedQuotes.send();
  return !isSaved;
}

export const quoteShareText = (quote: Quotation) => `“${quote.text}”\n${sourceOf(quote)}\n\n${WEBSITE}`;

export const sourceOf = ({ by, work }: Quotation) => (work ? `${by}, ${work}` : by);
