import { signInReason } from "./api/why-failed.ts";
import { syncStore } from "./sync-store.ts";
import { hookOf } from "./use-plain-store.ts";

export const useSyncStore = hookOf(syncStore);

export const useOnline = () => useSyncStore((state) => state.online);

export const useSignInReason = () => useSyncStore(signInReason);
