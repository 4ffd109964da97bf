import { useVisitQuery } from "../use-visit-query.ts";
import { ensureReading } from "./records/sync-documents.ts";

/** Returns undefined while loading, and null if the reading isn't available. */
export const useReading = (id: string) =>
  useVisitQuery([id], async () => (id ? ensureReading(id).catch(() => null) : null)).data;
