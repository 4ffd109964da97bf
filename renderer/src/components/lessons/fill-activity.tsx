import clsx from "clsx";
import { useMemo } from "react";
import { Each } from "~/components/each.tsx";
import { textOf } from "~/lib/lessons/activity-answers.ts";
import { optionsOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, ContinueButton } from "./activity.tsx";
import { usePick } from "./use-pick.ts";

/** A sentence with a gap and the options that may fill it. */
export function FillActivity({ content, onDone }: ActivityProps) {
  const options = useMemo(() => optionsOf(content), [content]);
  const { picked, result, pick, markOf } = usePick();
  const [before, after] = textOf(content.sentence ?? content.passage).split("__BLANK__");
  return (
    <ActivityFrame
      heading="Complete the sentence"
      verdict={picked?.correct}
      action={result && <ContinueButton onPress={() => onDone(result)} />}
    >
      <p className="question leading-10">
        {before}
        <span className={clsx("slot", picked && markOf(picked))}>{picked?.text ?? "?"}</span>
        {after}
      </p>
      <ul className="flex flex-wrap gap-2">
        <Each of={options}>
          {(option) => (
            <li>
              <button
                type="button"
                aria-pressed={option === picked}
                disabled={picked !== undefined}
                className={clsx("option tile", markOf(option))}
                onClick={() => pick(option)}
              >
                {option.text}
                {markOf(option) === "right" && <span className="sr-only">, correct</span>}
              </button>
            </li>
          )}
        </Each>
      </ul>
    </ActivityFrame>
  );
}
