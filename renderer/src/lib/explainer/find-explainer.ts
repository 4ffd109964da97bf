import * as z from "zod/mini";
import { contentSync } from "#common/api/content-sync.ts";
import { list, maybe } from "#common/api/endpoint.ts";
import { explainerBeat } from "#common/api/tutor.ts";
import sample from "../../../../content/legacy/explainer.json";
import { call } from "../api/call.ts";
import { subjectSlugOf } from "../subjects/subject-names.ts";
import { getSyncedExplainers } from "../subjects/synced-content.ts";
import type { Explainer } from "./beats.ts";

const explainers = list(
  z.object({
    id: z.string(),
    subject: maybe(z.string(), ""),
    title: maybe(z.string(), ""),
    // Questions aren't supported here, so beats don't wait for answers.
    beats: list(z.omit(explainerBeat, { check: true })),
  }),
);

interface LoadOptions {
  /** Sends the request without a session. */
  isAnonymous?: boolean;
}

export interface FoundExplainer {
  explainer: Explainer;
  /** True if the requested one wasn't found and this is the sample. */
  isStandIn: boolean;
}

/** Finds an explainer by id or, without one, the subject's first. */
export async function findExplainer(
  id: string | null,
  subject: string | null,
  options: LoadOptions = {},
): Promise<FoundExplainer> {
  const known = await loadExplainers(subject, options);
  const [built] = z.parse(explainers, [sample]) as [Explainer];
  const found = id === null ? known[0] : [...known, built].find((one) => one.id === id);
  return { explainer: found ?? built, isStandIn: id !== null && !found };
}

/** Returns synced explainers, which cost no data, or else asks the server. */
async function loadExplainers(subject: string | null, options: LoadOptions) {
  const synced = getSyncedExplainers(subject ?? undefined);
  // Some are stored under the subject's slug instead of its name.
  const stored = synced.length > 0 || !subject ? synced : getSyncedExplainers(subjectSlugOf(subject));
  const sent = stored.length > 0 ? stored : await fetchExplainers(subject, options);
  return z.parse(explainers, sent);
}

async function fetchExplainers(subject: string | null, options: LoadOptions) {
  try {
    return (await call(contentSync.explainers, { query: { subject: subject ?? undefined }, ...options }))
      .explainers;
  } catch {
    return [];
  }
}
