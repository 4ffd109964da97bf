/** A run through cards or questions. Missed ones are added at the end until the student knows them. */
interface MemoryRun<Item> {
  queue: readonly Item[];
  /** Index of the current item; equal to the queue's length once the run is over. */
  place: number;
  /** Number of items at the start. Later items in the queue are repeats. */
  dealt: number;
  knownAtOnce: number;
}

export const startRun = <Item>(queue: readonly Item[]): MemoryRun<Item> => ({
  queue,
  place: 0,
  dealt: queue.length,
  knownAtOnce: 0,
});

export function advanceRun<Item>(run: MemoryRun<Item>, isKnown: boolean): MemoryRun<Item> {
  const { queue, place, dealt, knownAtOnce } = run;
  return {
    queue: isKnown ? queue : [...queue, ...queue.slice(place, place + 1)],
    place: place + 1,
    dealt,
    knownAtOnce: knownAtOnce + (isKnown && place < dealt ? 1 : 0),
  };
}
