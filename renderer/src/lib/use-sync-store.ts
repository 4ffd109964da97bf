import { syncStore } from "./sync-store.ts";
import { hookOf } from "./use-plain-store.ts";

export const useSyncStore = hookOf(syncStore);

export const useOnline = () => useSyncStore((state) => state.online);
