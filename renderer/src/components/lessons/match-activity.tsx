import clsx from "clsx";
import { useState } from "react";
import { flushSync } from "react-dom";
import { shuffle } from "#common/shuffle.ts";
import { Each } from "~/components/each.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { pairsOf } from "~/lib/lessons/activity-answers.ts";
import { promptOf } from "~/lib/lessons/item-kinds.ts";
import { counted } from "~/lib/words/counted.ts";
import { ActivityFrame, type ActivityProps, ContinueButton } from "./activity.tsx";
import { digitKeys } from "./press-keys.ts";

/** Two columns of entries that the student connects in pairs. */
export function MatchActivity({ content, onDone }: ActivityProps) {
  const pairs = pairsOf(content);
  const [partners] = useState(() =>
    shuffle(
      pairs.map(({ right }) => right),
      Math.random,
    ),
  );
  const [selected, setSelected] = useState<number>();
  /** Maps the index of each matched entry on the left to its partner's index on the right. */
  const [lines, setLines] = useState<ReadonlyMap<number, number>>(new Map());
  const [mistakes, setMistakes] = useState(0);
  const [news, setNews] = useState("");
  const isFinished = pairs.length > 0 && lines.size === pairs.length;
  const isJoined = (partner: number) => [...lines.values()].includes(partner);

  function choose(partner: number) {
    if (selected === undefined || isJoined(partner)) return;
    // Compares texts instead of positions, because two entries may have partners with the same text.
    const isPair = pairs[selected]?.right === partners[partner];
    if (isPair) setLines(new Map(lines).set(selected, partner));
    else setMistakes(mistakes + 1);
    setNews(`${pairs[selected]?.left}, ${partners[partner]}: ${isPair ? "a pair" : "not a pair"}`);
    setSelected(undefined);
  }
  usePageKeys(
    digitKeys(pairs.length, (at) => {
      if (selected !== undefined) choose(at);
      else if (!lines.has(at)) setSelected(at);
    }),
  );

  return (
    <ActivityFrame
      heading={promptOf(content) || "Match each pair"}
      verdict={isFinished ? mistakes === 0 : undefined}
      explanation={mistakes === 0 ? undefined : `You made ${wrongMatches(mistakes)} along the way.`}
      action={<ContinueButton disabled={!isFinished} onPress={() => onDone({ correct: mistakes === 0 })} />}
    >
      <div className="pairs">
        <ul>
          <Each of={pairs}>
            {({ left }, at) => (
              <li>
                <button
                  type="button"
                  aria-pressed={at === selected}
                  disabled={lines.has(at)}
                  className={clsx("option strong", lines.has(at) ? "joined" : at === selected && "chosen")}
                  onClick={() => setSelected(at)}
                >
                  {left}
                </button>
              </li>
            )}
          </Each>
        </ul>
        <svg viewBox={`0 0 100 ${pairs.length}`} preserveAspectRatio="none" aria-hidden="true">
          {[...lines].map(([left, right]) => (
            <line key={left} x1="0" y1={left + 0.5} x2="100" y2={right + 0.5} />
          ))}
        </svg>
        <ul>
          <Each of={partners}>
            {(partner, at) => (
              <li>
                <button
                  type="button"
                  disabled={selected === undefined || isJoined(at)}
                  className={clsx("option", isJoined(at) && "joined")}
                  onClick={({ currentTarget }) => {
                    flushSync(() => choose(at));
                    focusNext(currentTarget);
                  }}
                >
                  {partner}
                </button>
              </li>
            )}
          </Each>
        </ul>
      </div>
      {!isFinished && (
        <p className="note">
          {selected === undefined ? "Pick an item on the left to start." : "Now pick its pair on the right."}
        </p>
      )}
      <p role="status" className="sr-only">
        {news}
      </p>
    </ActivityFrame>
  );
}

const wrongMatches = (count: number) => counted(count, "wrong match", "wrong matches");

/** Moves the focus to the next unmatched entry on the left, because a matched partner is disabled. */
function focusNext(partner: HTMLElement) {
  const left = partner.closest(".pairs")?.querySelector<HTMLElement>("button:enabled");
  (left ?? document.querySelector<HTMLElement>(".activity-button"))?.focus();
}
