import { useMemo } from "react";
import { Each } from "~/components/each.tsx";
import { OptionButton } from "~/components/option.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { textOf, textsOf } from "~/lib/lessons/activity-answers.ts";
import { type ItemContent, imageOf, optionsOf, promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, ContinueButton } from "./activity.tsx";
import { digitKeys } from "./press-keys.ts";
import { usePick } from "./use-pick.ts";

/** A question with one right option. */
export function ChoiceActivity({ content, onDone }: ActivityProps) {
  const options = useMemo(() => optionsOf(content), [content]);
  const { picked, result, pick, markOf } = usePick();
  usePageKeys(picked ? {} : digitKeys(options.length, (at) => pick(options[at])));
  const { caption, explanation } = content;
  return (
    <ActivityFrame
      heading={promptOf(content)}
      image={imageOf(content)}
      verdict={picked?.correct}
      explanation={typeof explanation === "string" ? explanation : undefined}
      action={result && <ContinueButton onPress={() => onDone(result)} />}
    >
      {typeof caption === "string" && caption && <p className="text-muted-foreground">{caption}</p>}
      <Table content={content} />
      <div role="radiogroup" aria-label="Options" className="grid gap-2">
        <Each of={options}>
          {(option, at) => {
            const mark = markOf(option);
            return (
              <OptionButton
                sign={mark === "right" ? `${at + 1}, correct` : at + 1}
                mark={mark}
                isChosen={option === picked}
                disabled={picked !== undefined}
                onChoose={() => pick(option)}
              >
                {option.text}
              </OptionButton>
            );
          }}
        </Each>
      </div>
    </ActivityFrame>
  );
}

function Table({ content: { headers, rows } }: { content: ItemContent }) {
  if (!Array.isArray(headers) || !Array.isArray(rows)) return null;
  return (
    <div className="rich-text overflow-x-auto">
      <table>
        <thead>
          <tr>
            <Each of={headers}>{(title) => <th>{textOf(title)}</th>}</Each>
          </tr>
        </thead>
        <tbody>
          <Each of={rows}>
            {(row) => (
              <tr>
                <Each of={textsOf(row)}>{(cell) => <td>{cell}</td>}</Each>
              </tr>
            )}
          </Each>
        </tbody>
      </table>
    </div>
  );
}
