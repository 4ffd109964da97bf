import {
  BookOpen,
  GraduationCap,
  KeyRound,
  Lightbulb,
  ListChecks,
  type LucideIcon,
  TriangleAlert,
} from "lucide-react";
import type { PropsWithChildren, ReactNode } from "react";
import type { BlockOf, CalloutTone } from "#common/learn/blocks.ts";
import { Items } from "./items.tsx";
import { DisplayFormula, Rich } from "./rich.tsx";

const TONES: Record<CalloutTone, { icon: LucideIcon; label: string }> = {
  key: { icon: KeyRound, label: "Key idea" },
  tip: { icon: Lightbulb, label: "Tip" },
  warning: { icon: TriangleAlert, label: "Watch out" },
  exam: { icon: GraduationCap, label: "In the exam" },
};

/** A highlighted note. Unknown tones of later versions look like a tip. */
export function Callout({ tone, title, md }: Omit<BlockOf<"callout">, "b">) {
  const { icon, label } = TONES[tone] ?? TONES.tip;
  return (
    <Aside look={tone} icon={icon} title={title ?? label}>
      <Rich md={md} />
    </Aside>
  );
}

export const TextbookNote = ({ md }: { md: string }) => (
  <Aside look="tip" icon={BookOpen} title="In your textbook">
    <Rich md={md} />
  </Aside>
);

const Aside = ({
  look,
  icon: Icon,
  title,
  children,
}: PropsWithChildren<{ look: string; icon: LucideIcon; title: string }>) => (
  <aside className={`callout ${look}`}>
    <p className="callout-title">
      <Icon size={18} />
      {title}
    </p>
    <p>{children}</p>
  </aside>
);

export const Definition = ({ term, md, example, notConfused }: Omit<BlockOf<"definition">, "b">) => (
  <Marked label={`Definition: ${term}`}>
    <p className="label text-muted-foreground">Definition</p>
    <p className="lead">
      <Rich md={term} />
    </p>
    <p>
      <Rich md={md} />
    </p>
    {example && (
      <p>
        <b className="font-semibold">Example: </b>
        <Rich md={example} />
      </p>
    )}
    {notConfused && (
      <p className="mt-1 border-t pt-2.5">
        Not to be confused with <Rich md={notConfused.term} className="font-semibold" />:{" "}
        <Rich md={notConfused.md} />
      </p>
    )}
  </Marked>
);

export const Rule = ({ title, tex, alt, md, when, whenNot }: Omit<BlockOf<"rule">, "b">) => (
  <Marked label={title}>
    <p className="lead flex items-center gap-2">
      <KeyRound size={19} className="text-primary" />
      <Rich md={title} />
    </p>
    {tex && <DisplayFormula tex={tex} alt={alt} />}
    <p>
      <Rich md={md} />
    </p>
    <dl>
      <When term="Use it when: ">
        <Rich md={when} />
      </When>
      {whenNot && (
        <When term="Not when: ">
          <Rich md={whenNot} />
        </When>
      )}
    </dl>
  </Marked>
);

const When = ({ term, children }: { term: string; children: ReactNode }) => (
  <div>
    <dt className="inline font-semibold">{term}</dt>
    <dd className="inline">{children}</dd>
  </div>
);

export const Summary = ({ items }: { items: string[] }) => (
  <Marked label="Summary">
    <p className="lead flex items-center gap-2">
      <ListChecks size={20} className="text-primary" />
      Summary
    </p>
    <Items items={items} />
  </Marked>
);

/** Marked with a line instead of a box. */
const Marked = ({ label, children }: { label: string; children: ReactNode }) => (
  <section aria-label={label} className="marked-block">
    {children}
  </section>
);
