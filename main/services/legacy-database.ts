import * as z from "zod";
import { messageOf } from "#common/failure.ts";
import { groups } from "../contract.ts";
import type { QuestionBank } from "../db/connection.ts";
import { openStudentBank, type Wanted } from "../db/open-student-bank.ts";
import { legacyQuestionQueries } from "../db/questions/legacy-question-queries.ts";
import { legacyStudyQueries } from "../db/study/legacy-study-queries.ts";
import { type Application, serve } from "./application.ts";
import { setReady, whenReady } from "./bank-gate.ts";
import { checkArguments } from "./check-arguments.ts";
import { packagePayload, SCHEMAS } from "./legacy-schemas.ts";

/**
 * Database channels of the legacy pages, which open the bank themselves and make synchronous calls. Errors are returned
 * as `{ error }`, which their client throws.
 */
export function registerLegacyDatabase(
  application: Application,
  open = (wanted: Wanted) => openStudentBank(application, wanted),
) {
  const { shell, mode, log } = application;
  const isLegacy = mode === "legacy";
  let opening: Promise<QuestionBank> | null = null;
  let bank: QuestionBank | null = null;

  serve(shell, groups.db.init, async (options) => {
    if (isLegacy) {
      if (!opening) {
        opening = open(wanted.parse(options ?? {}));
        setReady(opening);
      }
      bank = await opening.catch((failure) => {
        opening = null;
        throw failure;
      });
    }
    await whenReady();
    return { ok: true };
  });

  serve(shell, groups.db.call, (method, args) => {
    const name = String(method);
    if (!isLegacy) return { error: "db:call-sync is only available to the legacy renderer" };
    if (!bank) return { error: "DB not initialized" };
    if (!isCallable(name)) {
      log.warn("[db:call-sync] blocked unlisted method:", name);
      return { error: `Method not allowed: ${name}` };
    }
    const checked = validateArgs(name, args);
    if ("error" in checked) {
      log.warn("[db:call-sync] rejected invalid args:", name, checked.error);
      return checked;
    }
    try {
      return (answers[name] as Answer)(bank, ...checked.values);
    } catch (failure) {
      log.error("[db:call-sync]", name, messageOf(failure));
      return { error: messageOf(failure) };
    }
  });
}

type Answer = (bank: QuestionBank, ...args: unknown[]) => unknown;

const answers = { ...legacyQuestionQueries, ...legacyStudyQueries } satisfies Record<
  keyof typeof SCHEMAS,
  unknown
>;

const wanted = z.object({
  subjects: z.array(z.string()).optional(),
  // A damaged package is ignored; the bank still opens.
  pendingBundles: z.record(z.string(), packagePayload.catch({})).optional(),
}) satisfies z.ZodType<Wanted>;

const isCallable = (name: string): name is keyof typeof SCHEMAS => Object.hasOwn(SCHEMAS, name);

function validateArgs(name: keyof typeof SCHEMAS, args: unknown) {
  const checked = checkArguments(SCHEMAS[name], args ?? []);
  if (checked.success) return checked;
  const issues = checked.issues.map(({ path, message }) => `${path || "(root)"} — ${message}`);
  return { error: `Invalid arguments for ${name}: ${issues.join("; ")}` };
}
