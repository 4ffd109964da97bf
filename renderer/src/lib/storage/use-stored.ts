import { useSyncExternalStore } from "react";
import type { Stored } from "./storage.ts";

/** Returns the stored value, and renders again when it changes. */
export const useStored = <T>(row: Stored<T>) => useSyncExternalStore(row.onChange, row.read);
