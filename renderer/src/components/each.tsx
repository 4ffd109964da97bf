import { Fragment, type ReactNode } from "react";

interface EachProps<Item> {
  of: readonly Item[] | undefined;
  children: (item: Item, at: number) => ReactNode;
}

/** Renders a fixed list whose items never move, with their index as the key. */
export const Each = <Item,>({ of = [], children }: EachProps<Item>) =>
  of.map((item, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a part of a document has no other name than its place
    <Fragment key={at}>{children(item, at)}</Fragment>
  ));
