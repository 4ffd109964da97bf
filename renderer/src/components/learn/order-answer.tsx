import clsx from "clsx";
import { ArrowDown, ArrowUp, type LucideIcon } from "lucide-react";
import { useState } from "react";
import { flushSync } from "react-dom";
import { Lozenge } from "~/components/lozenge.tsx";
import { plain } from "~/lib/learn/inline-markup.ts";
import { Rich } from "./rich.tsx";

interface OrderAnswerProps {
  /** The items in their right order. */
  right: string[];
  items: string[];
  isSettled: boolean;
  onChange: (items: string[]) => void;
}

/** Items that the student moves up and down into the right order. */
export function OrderAnswer({ right, items, isSettled, onChange }: OrderAnswerProps) {
  const [moved, setMoved] = useState("");

  function move(at: number, by: 1 | -1, button: HTMLButtonElement) {
    const next = [...items];
    [next[at], next[at + by]] = [next[at + by] as string, next[at] as string];
    flushSync(() => {
      onChange(next);
      setMoved(`${plain(items[at] ?? "")}, ${at + by + 1} of ${items.length}`);
    });
    // At the end of the list the pressed button is disabled, so the item's other button gets the focus.
    if (button.disabled) button.parentElement?.querySelector<HTMLElement>("button:enabled")?.focus();
  }

  return (
    <>
      <ol className="grid gap-2">
        {keyed(items).map(({ key, item }, at) => {
          const mark = isSettled ? (item === right[at] ? "right" : "wrong") : undefined;
          return (
            <li key={key} className={clsx("option", mark)}>
              <Lozenge state={mark}>{at + 1}</Lozenge>
              <span className="min-w-0 flex-1">
                <Rich md={item} />
              </span>
              {!isSettled && (
                <span className="-my-1 flex">
                  <Move
                    icon={ArrowUp}
                    label={`Move up: ${plain(item)}`}
                    disabled={at === 0}
                    onPress={(button) => move(at, -1, button)}
                  />
                  <Move
                    icon={ArrowDown}
                    label={`Move down: ${plain(item)}`}
                    disabled={at === items.length - 1}
                    onPress={(button) => move(at, 1, button)}
                  />
                </span>
              )}
            </li>
          );
        })}
      </ol>
      <p role="status" className="sr-only">
        {moved}
      </p>
    </>
  );
}

interface MoveProps {
  icon: LucideIcon;
  label: string;
  disabled: boolean;
  onPress: (button: HTMLButtonElement) => void;
}

const Move = ({ icon: Icon, label, disabled, onPress }: MoveProps) => (
  <button
    type="button"
    aria-label={label}
    disabled={disabled}
    className="icon-button"
    onClick={(event) => onPress(event.currentTarget)}
  >
    <Icon size={20} />
  </button>
);

/** Adds unique keys, as a text can occur twice. */
function keyed(items: string[]) {
  const counts = new Map<string, number>();
  return items.map((item) => {
    const count = counts.get(item) ?? 0;
    counts.set(item, count + 1);
    return { key: `${count} ${item}`, item };
  });
}
