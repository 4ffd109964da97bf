import { toSlug } from "#common/slugs.ts";
import { subjectName, subjectSlugOf } from "../../subjects/subject-names.ts";
import { MODE_COPY } from "./builder-options.ts";
import type { BuilderMode } from "./test-draft.ts";

export interface PlanTopic {
  subject: string;
  skillId: string;
  /** May be empty. */
  topic: string;
}

/** Reads what another page asks of the test builder from the address. Subjects may be names or slugs. */
export function setupRequest(query: URLSearchParams, subjects: string[]) {
  const [mode = "", wanted = "", skillId = ""] = ["mode", "subject", "skill"].map(
    (name) => query.get(name) ?? "",
  );
  const own = subjects.find((name) => toSlug(name) === toSlug(wanted));
  const subject = own ?? subjectName(subjectSlugOf(wanted));
  const planTopic: PlanTopic | null =
    wanted && skillId ? { subject, skillId, topic: query.get("topic") ?? "" } : null;
  return { mode: isMode(mode) ? mode : undefined, subject: own, planTopic };
}

const isMode = (mode = ""): mode is BuilderMode => Object.hasOwn(MODE_COPY, mode);
