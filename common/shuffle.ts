/** A number from 0 up to, but never, 1: `Math.random`, or a generator that repeats its numbers. */
export type Random = () => number;

/** The same elements in another order, which `random` alone decides. */
export function shuffle<Element>(list: readonly Element[], random: Random): Element[] {
  const order = [...list];
  for (let at = order.length - 1; at > 0; at -= 1) {
    const other = Math.floor(random() * (at + 1));
    [order[at], order[other]] = [order[other] as Element, order[at] as Element];
  }
  return order;
}
