import { useVisitQuery } from "../use-visit-query.ts";
import { findExplainer } from "./find-explainer.ts";

/** Nothing while it is looked for. */
export const useExplainer = (id: string | null, subject: string | null) =>
  useVisitQuery([id, subject], () => findExplainer(id, subject)).data;
