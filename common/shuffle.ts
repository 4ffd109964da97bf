/** The list in an order of chance. `draw` answers a number from 0 up to 1; the same draws give the same order. */
export function shuffle<Item>(list: readonly Item[], draw: () => number): Item[] {
  const items = [...list];
  for (let last = items.length - 1; last > 0; last -= 1) {
    const drawn = Math.floor(draw() * (last + 1));
    [items[last], items[drawn]] = [items[drawn] as Item, items[last] as Item];
  }
  return items;
}
