import { ChevronDown } from "lucide-react";
import { useState } from "react";
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { NO_SUPPORT_TEAM } from "#common/trial.ts";
import { Action } from "~/components/action.tsx";
import { SearchInput } from "~/components/field.tsx";
import { Group, Screen, Section } from "~/components/page-kit.tsx";
import { isTrial } from "~/lib/flags.ts";
import { findAnswers, type HelpAnswer } from "~/lib/help-answers.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { isSignedIn } from "~/lib/session/session.ts";

export function HelpScreen() {
  const [text, setText] = useState("");
  const answers = findAnswers(text);
  return (
    <Screen width="reading" title="How can we help you?" onBack={() => history.back()}>
      <SearchInput
        label="Search for answers"
        placeholder="Search for answers..."
        className="mb-6"
        value={text}
        onChange={setText}
      />
      <Section title="Frequently Asked Questions">
        {answers.length > 0 ? (
          <Group>
            {answers.map((answer) => (
              <Answer key={answer.question} answer={answer} />
            ))}
          </Group>
        ) : (
          <p role="status" className="note px-1">
            No matching questions. Try another word.
          </p>
        )}
      </Section>
      <SupportTickets />
    </Screen>
  );
}

/** An expandable answer. Opening one closes the others. */
const Answer = ({ answer: { question, answer } }: { answer: HelpAnswer }) => (
  <details name="help" className="group">
    <summary className="row min-h-14 list-none">
      <span className="strong flex-1">{question}</span>
      <ChevronDown size={20} className="transition-transform group-open:rotate-180" />
    </summary>
    <p className="px-5 pb-4">{answer}</p>
  </details>
);

const SupportTickets = () => (
  <section className="card">
    <h2 className="lead">Support Tickets</h2>
    {isTrial() ? <p className="mt-1">{NO_SUPPORT_TEAM}</p> : <WaysToAsk />}
  </section>
);

/** Only signed-in students can open tickets. The email address is for everybody. */
const WaysToAsk = () => (
  <>
    {isSignedIn() && (
      <>
        <p className="mt-1 text-muted-foreground">
          Open a ticket and our team will reply here and by email — you can track status, attach screenshots,
          and continue the conversation any time.
        </p>
        <div className="mt-4 flex flex-wrap gap-2.5">
          <Action href={pathTo("new-ticket")}>New Support Ticket</Action>
          <Action kind="secondary" href={pathTo("tickets")}>
            Track My Tickets
          </Action>
        </div>
      </>
    )}
    <p className="note mt-3">
      Direct Email:{" "}
      <button type="button" className="link" onClick={() => openOutside(`mailto:${SUPPORT_EMAIL}`)}>
        {SUPPORT_EMAIL}
      </button>
    </p>
  </>
);
