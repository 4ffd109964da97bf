import "./blocks.css";
import { TriangleAlert } from "lucide-react";
import type { ReactNode } from "react";
import type { BlockOf, ContentBlock } from "#common/learn/blocks.ts";
import { Each } from "~/components/each.tsx";
import { ErrorBoundary } from "~/components/error-boundary.tsx";
import { Callout, Definition, Rule, Summary, TextbookNote } from "./callouts.tsx";
import { FigureView } from "./figure/figure-view.tsx";
import { Items } from "./items.tsx";
import { DisplayFormula, Rich } from "./rich.tsx";
import { Reveal, WorkedExample } from "./unfolding.tsx";

interface BlocksProps {
  blocks: readonly ContentBlock[];
  /** Renders the question with this id, if there is one; without it, questions are left out. */
  question?: (id: string) => ReactNode;
}

/** Renders content blocks in the font size of the surrounding text. */
export const Blocks = ({ blocks, question }: BlocksProps) => (
  <div className="blocks">
    <Each of={blocks}>
      {(block) => (
        <ErrorBoundary fallback={<Unreadable />}>
          <Block block={block} question={question} />
        </ErrorBoundary>
      )}
    </Each>
  </div>
);

function Block({ block, question }: { block: ContentBlock; question: BlocksProps["question"] }) {
  switch (block.b) {
    case "text":
      return (
        <p>
          <Rich md={block.md} />
        </p>
      );
    case "math":
      return <DisplayFormula tex={block.tex} alt={block.alt} />;
    case "list":
      return <Items items={block.items} isOrdered={block.ordered} />;
    case "table":
      return <Table {...block} />;
    case "callout":
      return <Callout {...block} />;
    case "figure":
      return <FigureView figure={block.figure} alt={block.alt} caption={block.caption} />;
    case "worked":
      return <WorkedExample example={block} />;
    case "reveal":
      return (
        <Reveal prompt={block.prompt}>
          <Blocks blocks={block.blocks} />
        </Reveal>
      );
    case "question": {
      const asked = question?.(block.q);
      return asked && <div className="inline-question">{asked}</div>;
    }
    case "definition":
      return <Definition {...block} />;
    case "rule":
      return <Rule {...block} />;
    case "note":
      return <TextbookNote md={block.md} />;
    case "summary":
      return <Summary items={block.items} />;
    default:
      // Unknown blocks come from a newer version of the content.
      return null;
  }
}

const Table = ({ header, rows, caption = "Table" }: Omit<BlockOf<"table">, "b">) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys can only scroll a focused table
  <section aria-label={caption} tabIndex={0} className="data">
    <table>
      <thead>
        <tr>
          <Each of={header}>
            {(cell) => (
              <th scope="col">
                <Rich md={cell} />
              </th>
            )}
          </Each>
        </tr>
      </thead>
      <tbody>
        <Each of={rows}>
          {(row) => (
            <tr>
              <Each of={row}>
                {(cell) => (
                  <td>
                    <Rich md={cell} />
                  </td>
                )}
              </Each>
            </tr>
          )}
        </Each>
      </tbody>
    </table>
  </section>
);

const Unreadable = () => (
  <p className="note flex gap-2">
    <TriangleAlert size={18} />
    This part can't be shown.
  </p>
);
