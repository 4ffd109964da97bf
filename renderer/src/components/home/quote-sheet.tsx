import { Bookmark, BookmarkCheck, ExternalLink, Share } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Sheet } from "~/components/sheet.tsx";
import type { Quotation } from "~/lib/home/greeting/quotations.ts";
import { quoteShareText, toggleSavedQuote } from "~/lib/home/greeting/saved-quotes.ts";
import { useSavedQuoteIds } from "~/lib/home/greeting/use-saved-quotes.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { tell } from "~/lib/tell.ts";
import { shareText } from "~/lib/words/share-text.ts";

interface QuoteSheetProps {
  quote: Quotation | null;
  open: boolean;
  onOpenChange: (open: boolean) => void;
}

export function QuoteSheet({ quote, open, onOpenChange }: QuoteSheetProps) {
  if (!quote) return null;
  const { text, by, work, url } = quote;
  return (
    <Sheet wide title="Quote" open={open} onOpenChange={onOpenChange}>
      <blockquote className="lead mt-1 mb-4 text-2xl/9 text-balance">“{text}”</blockquote>
      <p className="strong">{by}</p>
      {work && <p className="note">{work}</p>}
      {url && (
        <Action kind="quiet" compact className="mt-2 -ml-3.5" onClick={() => openOutside(url)}>
          <ExternalLink size={18} /> Check the source
        </Action>
      )}
      <QuoteActions quote={quote} />
    </Sheet>
  );
}

function QuoteActions({ quote }: { quote: Quotation }) {
  const isSaved = useSavedQuoteIds().includes(quote.id);
  const Mark = isSaved ? BookmarkCheck : Bookmark;

  function toggle() {
    tell.plain(toggleSavedQuote(quote.id) ? "Saved to your quotes" : "Removed from saved quotes");
  }
  async function share() {
    if ((await shareText(quoteShareText(quote))) === "copied") tell.plain("Quote copied");
  }
  return (
    <div className="mt-6 grid grid-cols-2 gap-2.5">
      <Action kind="secondary" role="checkbox" aria-checked={isSaved} onClick={toggle}>
        <Mark size={20} /> {isSaved ? "Saved" : "Save"}
      </Action>
      <Action kind="secondary" onClick={share}>
        <Share size={20} /> Share
      </Action>
    </div>
  );
}
