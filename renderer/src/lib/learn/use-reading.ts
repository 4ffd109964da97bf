import { useVisitQuery } from "../use-visit-query.ts";
import { ensureReading } from "./readings.ts";

/** Returns undefined while loading, and null if the reading isn't available. */
export const useReading = (id: string) => useVisitQuery([id], () => ensureReading(id).catch(() => null)).data;
