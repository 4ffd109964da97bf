import "../learn/question.css";
import "./lessons.css";
import clsx from "clsx";
import { X } from "lucide-react";
import { type ComponentType, useEffect, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { feedback, LESSON_SOUNDS, preloadSounds } from "~/lib/feedback.ts";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { type Interaction, interactionFor, type LessonItem } from "~/lib/lessons/item-kinds.ts";
import { useWholeWindow } from "~/lib/navigation/use-whole-window.ts";
import type { ItemResult } from "~/lib/readiness/result-recording.ts";
import type { ActivityProps } from "./activity.tsx";
import { ChainActivity } from "./chain-activity.tsx";
import { ChoiceActivity } from "./choice-activity.tsx";
import { FillActivity } from "./fill-activity.tsx";
import { HotspotActivity } from "./hotspot-activity.tsx";
import { MatchActivity } from "./match-activity.tsx";
import { NumericActivity } from "./numeric-activity.tsx";
import { OrderActivity } from "./order-activity.tsx";
import { TeachActivity } from "./teach-activity.tsx";
import { TilesActivity } from "./tiles-activity.tsx";
import { UnsupportedActivity } from "./unsupported-activity.tsx";

/** A position in a lesson: the current activity and the results of those before it. */
export interface LessonPlace {
  index: number;
  results: ItemResult[];
}

interface LessonPlayerProps {
  items: LessonItem[];
  title: string;
  subtitle?: string;
  initialIndex?: number;
  initialResults?: ItemResult[];
  /** Called after every activity except the last. */
  onProgress?: (place: LessonPlace) => void;
  onExit: (place: LessonPlace) => void;
  onComplete: (results: ItemResult[]) => void;
}

/** Plays a lesson in the whole window, one activity at a time. The caller saves its progress. */
export function LessonPlayer(props: LessonPlayerProps) {
  const { items, title, subtitle, initialIndex = 0, initialResults = [] } = props;
  const [place, setPlace] = useState(() => ({
    index: Math.max(0, Math.min(initialIndex, items.length - 1)),
    results: initialResults,
    since: Date.now(),
  }));
  const { index, results } = place;
  const item = items[index];
  const exit = () => props.onExit({ index, results });
  usePageKeys({ Escape: exit }, { whileTyping: true });
  useWholeWindow();
  useEffect(() => {
    preloadSounds(LESSON_SOUNDS);
    feedback("lesson.start");
  }, []);

  if (!item) {
    return (
      <main className="panel min-h-screen content-center bg-card">
        <h1 className="lead">This lesson has no content yet.</h1>
        <Action onClick={exit}>Back to lessons</Action>
      </main>
    );
  }

  function finish(result: ItemResult) {
    const now = Date.now();
    const all = [...results, { ...result, responseTimeMs: now - place.since }];
    const next = index + 1;
    if (next === items.length) {
      feedback("lesson.complete");
      props.onComplete(all);
      return;
    }
    setPlace({ index: next, results: all, since: now });
    props.onProgress?.({ index: next, results: all });
  }

  const interaction = interactionFor(item.content.kind);
  const Activity = ACTIVITIES[interaction];
  return (
    <main className="activity-player">
      <header>
        <IconButton icon={X} label="Save and exit" hint="Save and exit (Esc)" onClick={exit} />
        <div className="min-w-0 flex-1">
          <p className="strong truncate">{title}</p>
          {subtitle && <p className="note truncate">{subtitle}</p>}
        </div>
        <p aria-live="polite" className="label tabular-nums">
          {index + 1} of {items.length}
        </p>
        <LessonProgress items={items} place={place} />
      </header>
      <div key={index} data-acts-on={index} className="activity-place">
        <p className="label text-muted-foreground">{interaction === "teach" ? "Learn" : "Your turn"}</p>
        <Activity content={item.content} onDone={finish} />
      </div>
      <footer>
        <span className="note">Your place is saved after every activity.</span>
        <div className="key-hints">
          {CHOSEN_BY_DIGIT.includes(interaction) && (
            <span>
              <Kbd>1</Kbd>–<Kbd>4</Kbd> choose
            </span>
          )}
          <span>
            <Kbd>Enter</Kbd> continue
          </span>
          <span>
            <Kbd>Esc</Kbd> save and exit
          </span>
        </div>
      </footer>
    </main>
  );
}

const ACTIVITIES: Record<Interaction, ComponentType<ActivityProps>> = {
  teach: TeachActivity,
  choice: ChoiceActivity,
  fill: FillActivity,
  order: OrderActivity,
  tiles: TilesActivity,
  numeric: NumericActivity,
  match: MatchActivity,
  chain: ChainActivity,
  hotspot: HotspotActivity,
  unsupported: UnsupportedActivity,
};
const CHOSEN_BY_DIGIT: Interaction[] = ["choice", "order", "tiles", "match"];

const LessonProgress = ({ items, place }: { items: LessonItem[]; place: LessonPlace }) => (
  <ol aria-label="Lesson progress" className="activity-progress">
    <Each of={items}>
      {(_, at) => {
        const state = stateOf(at, place);
        const words = state === "missed" ? "answered, not quite" : state;
        return <li aria-label={`Activity ${at + 1}: ${words}`} className={clsx(state)} />;
      }}
    </Each>
  </ol>
);

function stateOf(at: number, { index, results }: LessonPlace) {
  if (at > index) return "ahead";
  if (at === index) return "current";
  return results[at]?.correct === false ? "missed" : "done";
}
