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
    // Nothing is asked here, so no beat waits for an answer.
    beats: list(z.omit(explainerBeat, { check: true })),
  }),
);

interface LoadOptions {
  /** The server is asked without the session. */
  isAnonymous?: boolean;
}

export interface FoundExplainer {
  explainer: Explainer;
  /** The one that was asked for is nowhere to be had, so the sample plays. */
  isStandIn: boolean;
}

/** The wanted explainer or, without an id, the subject's first. */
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

/** What is on this computer costs no data. */
async function loadExplainers(subject: string | null, options: LoadOptions) {
  const synced = getSyncedExplainers(subject ?? undefined);
  // Some were synced under the subject's slug.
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
