import clsx from "clsx";
import { useState } from "react";
import { isRecord } from "#common/is-record.ts";
import { Each } from "~/components/each.tsx";
import { textOf } from "~/lib/lessons/activity-answers.ts";
import { type ItemContent, imageOf, promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityFrame, type ActivityProps, ContinueButton } from "./activity.tsx";

/** A question whose answer is a place in a picture. If the picture can't be loaded, the places are listed by name. */
export function HotspotActivity({ content, onDone }: ActivityProps) {
  const { targets, correctIndex } = content;
  const [picked, setPicked] = useState<number>();
  const [isPictureGone, setPictureGone] = useState(false);
  const places = Array.isArray(targets) ? targets.map((place) => (isRecord(place) ? place : {})) : [];
  const picture = isPictureGone ? undefined : imageOf(content);
  const correct = picked === correctIndex;
  return (
    <ActivityFrame
      heading={promptOf(content)}
      verdict={picked === undefined ? undefined : correct}
      explanation={
        correct ? undefined : `The answer is ${textOf(places.find((_, at) => at === correctIndex)?.label)}.`
      }
      action={picked !== undefined && <ContinueButton onPress={() => onDone({ correct })} />}
    >
      <div className={picture ? "hotspots" : "grid gap-2"}>
        {picture && <img src={picture} alt="" onError={() => setPictureGone(true)} />}
        <Each of={places}>
          {(place, at) => {
            const label = textOf(place.label);
            const mark = at === correctIndex ? "right" : at === picked && "wrong";
            return (
              <button
                type="button"
                aria-label={label}
                aria-pressed={at === picked}
                disabled={picked !== undefined}
                className={clsx(!picture && "option", picked !== undefined && mark)}
                style={picture ? boxOf(place) : undefined}
                onClick={() => setPicked(at)}
              >
                {!picture && label}
              </button>
            );
          }}
        </Each>
      </div>
    </ActivityFrame>
  );
}

/** The coordinates are fractions of the picture's size. */
const boxOf = ({ x, y, w, h }: ItemContent) => {
  const [left, top, width, height] = [x, y, w, h].map((part) => `${100 * Number(part ?? 0)}%`);
  return { left, top, width, height };
};
