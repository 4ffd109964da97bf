import { Fragment, type ReactNode } from "react";

interface EachProps<Item> {
  of: readonly Item[] | undefined;
  children: (item: Item, at: number) => ReactNode;
}

/** Renders a fixed list whose items never move, with their index as the key. */
export const Each = <Item,>({ of = [], children }: EachProps<Item>) =>
  of.map((item, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the items have no ids and never move
    <Fragment key={at}>{children(item, at)}</Fragment>
  ));
