import { useVisitQuery } from "../use-visit-query.ts";
import { ensureReading } from "./readings.ts";

/** Undefined while it loads, null when it can't be had. */
export const useReading = (id: string) => useVisitQuery([id], () => ensureReading(id).catch(() => null)).data;
