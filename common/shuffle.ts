/** Returns a number from 0 to less than 1: `Math.random`, or a seeded generator. */
export type Random = () => number;

/** Returns a shuffled copy. */
export function shuffle<Element>(list: readonly Element[], random: Random): Element[] {
  const order = [...list];
  for (let at = order.length - 1; at > 0; at -= 1) {
    const other = Math.floor(random() * (at + 1));
    [order[at], order[other]] = [order[other] as Element, order[at] as Element];
  }
  return order;
}
