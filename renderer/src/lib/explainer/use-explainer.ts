import { useVisitQuery } from "../use-visit-query.ts";
import { findExplainer } from "./find-explainer.ts";

/** The explainer; undefined while it is loading. */
export const useExplainer = (id: string | null, subject: string | null) =>
  useVisitQuery([id, subject], () => findExplainer(id, subject)).data;
