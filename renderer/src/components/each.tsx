import { Fragment, type ReactNode } from "react";

interface EachProps<Item> {
  of: readonly Item[] | undefined;
  children: (item: Item, at: number) => ReactNode;
}

/** The parts of a text or picture that is shown as it was written: they never change places. */
export const Each = <Item,>({ of = [], children }: EachProps<Item>) =>
  of.map((item, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a part of a document has no other name than its place
    <Fragment key={at}>{children(item, at)}</Fragment>
  ));
