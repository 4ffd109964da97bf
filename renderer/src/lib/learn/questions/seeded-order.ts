import { fnv1a } from "#common/fnv1a.ts";
import { type Random, shuffle } from "#common/shuffle.ts";

/** Shuffles a list. The same seed gives the same order, also after a reload or on another computer. */
export const shuffled = <Element>(list: readonly Element[], seed: string) =>
  shuffle(list, mulberry32(fnv1a(seed)));

/** Shuffles a list so that its order changes: a question about the right order must not show it. */
export function scrambled<Element>(list: readonly Element[], seed: string) {
  for (let round = 0; round < 8; round += 1) {
    const order = shuffled(list, `${seed}${round}`);
    if (order.some((element, at) => element !== list[at])) return order;
  }
  return list.toReversed();
}

function mulberry32(state: number): Random {
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
