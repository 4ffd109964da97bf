import clsx from "clsx";
import { type ReactNode, useState } from "react";
import { studentName } from "~/lib/account/student.ts";
import { useSurfaceFlag } from "~/lib/flags.ts";
import {
  getFormattedDate,
  getGreeting,
  MOTIVATIONAL_QUOTES,
  pickRandomQuote,
} from "~/lib/home/dashboard-stats.ts";
import type { Quotation } from "~/lib/home/greeting/quotations.ts";
import { useVoice } from "~/lib/home/greeting/use-voice.ts";
import { useClock } from "~/lib/use-clock.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { HomeMascot } from "./home-mascot.tsx";
import { QuoteSheet } from "./quote-sheet.tsx";

/** The greeting at the top of the home page, with a quotation. Children are rendered below the quotation. */
export function GreetingCard({ children }: { children?: ReactNode }) {
  const hasVoice = useSurfaceFlag("voice_v2_enabled");
  return (
    <section className="greeting flex min-h-31 items-center gap-5">
      <div className="max-sm:hidden">
        <HomeMascot />
      </div>
      <div className="min-w-0">
        <p className="note">{useClock(getFormattedDate)}</p>
        {hasVoice ? <VoiceGreeting /> : <PlainGreeting />}
        {children}
      </div>
    </section>
  );
}

function PlainGreeting() {
  const greeting = useClock(() => getGreeting(studentName()));
  const [quote] = useState(() => pickRandomQuote(MOTIVATIONAL_QUOTES));
  return (
    <>
      <Heading>{greeting}</Heading>
      <p className="text-muted-foreground">{quote}</p>
    </>
  );
}

function VoiceGreeting() {
  const voice = useVoice();
  if (!voice) return <PlainGreeting />;
  return (
    <>
      <Heading>{voice.greeting}</Heading>
      <QuoteButton quote={voice.quote} />
    </>
  );
}

const Heading = ({ children }: { children: string }) => (
  <h1 className={clsx("title mt-px mb-1", titleFace(children))}>{children}</h1>
);

function QuoteButton({ quote }: { quote: Quotation }) {
  const [isOpen, setIsOpen] = useState(false);
  const { text, by } = quote;
  return (
    <>
      <button
        type="button"
        aria-label={`Quote: ${text}, ${by}. Open to save or share`}
        className="block rounded-mark text-left text-muted-foreground hover:text-foreground"
        onClick={() => setIsOpen(true)}
      >
        “{text}”<span className="note block">{by}</span>
      </button>
      <QuoteSheet quote={quote} open={isOpen} onOpenChange={setIsOpen} />
    </>
  );
}
