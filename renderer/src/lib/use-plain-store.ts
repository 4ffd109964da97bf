import { type StoreApi, type UseBoundStore, useStore } from "zustand";

/** The hook of a store that knows no React. It has the store's own members too, as the hooks of `create` do. */
export const hookOf = <State>(store: StoreApi<State>) =>
  Object.assign(useStore.bind(null, store), store) as UseBoundStore<StoreApi<State>>;
