import { Section } from "~/components/page-kit.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { explanationTablesToHtml } from "~/lib/rich-text/explanation-tables.ts";

const EXPLANATION = `The bob swings with period \\(T = 2\\pi\\sqrt{\\frac{l}{g}}\\), so for l<g it is short:

| Length (m) | Period (s) |
|---|---|
| 0.25 | 1.0 |
| 1.00 | \\(2.0 \\pm 0.1\\) |
$$\\sum_{i=1}^{n} i = \\frac{n(n+1)}{2}$$`;

const NOTE = `# Osmosis
Water moves through a **partially permeable** membrane.
## What it needs
1. a membrane
2. a difference in *concentration*

- A potato strip loses water in \`salt\`.
- \\(\\sqrt{a^2 + b^2}\\) and \\(\\vec{AB}\\)`;

export const Texts = () => (
  <>
    <Section title="A question's text">
      <RichText as="div" mode="html" className="question">
        {explanationTablesToHtml(EXPLANATION)}
      </RichText>
      <RichText as="p">{"Option: 5 < 7 costs $5 or $10, \\(\\frac{1}{2}\\)"}</RichText>
      <RichText as="p">{"A mistake: \\(\\frac{1\\)"}</RichText>
    </Section>
    <Section title="A note">
      <RichText as="div" mode="markdown" className="reading">
        {NOTE}
      </RichText>
    </Section>
  </>
);
