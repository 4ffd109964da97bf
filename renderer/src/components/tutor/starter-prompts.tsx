import { Apple, Dices, DraftingCompass, Droplet, Earth, Leaf, Lightbulb, Map as MapIcon } from "lucide-react";
import { PageRow } from "~/components/page-kit.tsx";
import { gateAllows, useSessionFlags } from "~/lib/flags.ts";
import { pages, pathTo } from "~/lib/navigation/pages.ts";
import { SUGGESTIONS } from "~/lib/tutor/suggestions.ts";

const ICONS = {
  leaf: Leaf,
  "drafting-compass": DraftingCompass,
  dices: Dices,
  earth: Earth,
  droplet: Droplet,
  apple: Apple,
};

interface StarterPromptsProps {
  subject: string | null;
  onChoose: (text: string) => void;
}

/** Suggested questions for an empty conversation. */
export const StarterPrompts = ({ subject, onChoose }: StarterPromptsProps) => (
  <section aria-labelledby="try-asking">
    <h2 id="try-asking" className="label mb-2.5 text-muted-foreground">
      Try asking…
    </h2>
    <div className="chips">
      {SUGGESTIONS.map(({ icon, text }) => {
        const Icon = ICONS[icon];
        return (
          <button key={text} type="button" className="chip" onClick={() => onChoose(text)}>
            <Icon size={18} className="text-primary" />
            {text}
          </button>
        );
      })}
    </div>
    <TutorLearnLinks subject={subject} />
  </section>
);

function TutorLearnLinks({ subject }: { subject: string | null }) {
  if (!gateAllows(pages["learn/v2/explain"].gate, useSessionFlags())) return null;
  return (
    <div className="mt-5">
      <PageRow
        first
        icon={Lightbulb}
        title="Explain a topic"
        what="Zorby teaches it step by step"
        href={pathTo("learn/v2/explain", { subject })}
      />
      <PageRow
        icon={MapIcon}
        title="From the syllabus"
        what="Pick a topic to learn"
        href={pathTo("syllabus", { subject })}
      />
    </div>
  );
}
