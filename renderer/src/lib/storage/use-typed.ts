import { useSyncExternalStore } from "react";
import { currentAccount } from "../session/session.ts";
import type { Stored } from "./storage.ts";

const PAUSE_MS = 300;

interface Change {
  /** Null if the form was sent or emptied. */
  typed: unknown;
  account: string;
}

/** What was typed since the last pause. If the storage is full, it stays here until the window is closed. */
const changes = new Map<Stored<unknown>, Change>();
const listeners = new Set<() => void>();
let pause: ReturnType<typeof setTimeout>;

/**
 * The state of a form that is kept until it is sent, even if the window is closed. It is stored when the student pauses,
 * as writing after each letter would slow down her typing.
 */
export function useTyped<Typed>(row: Stored<Typed>) {
  const typed = useSyncExternalStore(subscribe, () => latestIn(row));

  /** A function gets what is typed by then, for changes at the end of a request. */
  function type(change: Typed | null | ((latest: Typed) => Typed)) {
    const typed = change instanceof Function ? change(latestIn(row)) : change;
    changes.set(row as Stored<unknown>, { typed, account: currentAccount() });
    clearTimeout(pause);
    // What was sent must not come back after a power cut.
    if (typed === null) storeChanges();
    else pause = setTimeout(storeChanges, PAUSE_MS);
    for (const listener of [...listeners]) listener();
  }
  return [typed, type] as const;
}

const latestIn = <Typed>(row: Stored<Typed>) =>
  (changes.get(row as Stored<unknown>)?.typed ?? row.read()) as Typed;

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    // The student leaves the page.
    storeChanges();
  };
}

function storeChanges() {
  for (const [row, { typed, account }] of changes) {
    // Another student has signed in, who must not get these texts.
    const isOver = account !== currentAccount();
    if (typed === null && !isOver) row.remove();
    if (isOver || typed === null || row.keep(typed)) changes.delete(row);
  }
}

window.addEventListener("pagehide", storeChanges);
