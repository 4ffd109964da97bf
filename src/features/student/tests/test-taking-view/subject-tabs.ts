import type { Sitting } from "~/lib/practice/sitting/sitting.ts";
import type { RunSubject } from "~/lib/practice/test-session.ts";
import { el } from "../../../../core/element.ts";

export function subjectTabs(subjects: RunSubject[], open: (subject: number) => void) {
  const tabs = subjects.map(({ name, count }, at) =>
    el("button", { onclick: () => open(at) }, `${name} (${count})`),
  );
  const draw = ({ position }: Sitting) => {
    for (const [at, tab] of tabs.entries()) tab.ariaCurrent = at === position.subIdx ? "true" : null;
  };
  return { tabs, draw };
}
