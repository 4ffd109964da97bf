import { useSyncExternalStore } from "react";
import type { Stored } from "./storage.ts";

/** The stored value, and the new one as soon as any part of the page writes it. */
export const useStored = <T>(row: Stored<T>) => useSyncExternalStore(row.onChange, row.read);
