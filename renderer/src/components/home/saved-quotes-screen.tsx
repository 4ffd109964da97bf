import { Quote } from "lucide-react";
import { useState } from "react";
import { Group, Row, Screen, StatePanel } from "~/components/page-kit.tsx";
import { type Quotation, quoteById } from "~/lib/home/greeting/quotations.ts";
import { sourceOf } from "~/lib/home/greeting/saved-quotes.ts";
import { useSavedQuoteIds } from "~/lib/home/greeting/use-saved-quotes.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { QuoteSheet } from "./quote-sheet.tsx";

export function SavedQuotesScreen() {
  const quotes = useSavedQuoteIds().flatMap((id) => quoteById(id) ?? []);
  const [opened, setOpened] = useState<Quotation | null>(null);
  return (
    <Screen
      width="reading"
      title="Saved quotes"
      subtitle={quotes.length > 0 && `${quotes.length} kept`}
      back={pathTo("home")}
    >
      {quotes.length === 0 ? (
        <StatePanel
          kind="empty"
          icon={Quote}
          title="No saved quotes yet"
          description="Open the quote on Home and choose Save. The ones you keep gather here."
          actionLabel="Go to Home"
          actionHref={pathTo("home")}
        />
      ) : (
        <Group label="Saved quotes">
          {quotes.map((quote) => (
            <Row
              key={quote.id}
              title={`“${quote.text}”`}
              subtitle={sourceOf(quote)}
              onClick={() => setOpened(quote)}
            />
          ))}
        </Group>
      )}
      <QuoteSheet quote={opened} open={opened !== null} onOpenChange={() => setOpened(null)} />
    </Screen>
  );
}
