/** One run over cards or questions. Whatever was missed comes back at its end, until it is known. */
interface MemoryRun<Item> {
  queue: readonly Item[];
  /** Behind the last one when all are known. */
  place: number;
  /** How many stood in the queue at first: those behind them are back for another try. */
  dealt: number;
  knownAtOnce: number;
}

export const startRun = <Item>(queue: readonly Item[]): MemoryRun<Item> => ({
  queue,
  place: 0,
  dealt: queue.length,
  knownAtOnce: 0,
});

export function movedOn<Item>(run: MemoryRun<Item>, isKnown: boolean): MemoryRun<Item> {
  const { queue, place, dealt, knownAtOnce } = run;
  return {
    queue: isKnown ? queue : [...queue, ...queue.slice(place, place + 1)],
    place: place + 1,
    dealt,
    knownAtOnce: knownAtOnce + (isKnown && place < dealt ? 1 : 0),
  };
}
