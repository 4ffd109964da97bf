import { type StoreApi, type UseBoundStore, useStore } from "zustand";

/** Creates a hook for a vanilla store. It also has the store's own methods. */
export const hookOf = <State>(store: StoreApi<State>) =>
  Object.assign(useStore.bind(null, store), store) as UseBoundStore<StoreApi<State>>;
