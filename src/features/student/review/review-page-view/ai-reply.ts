import * as z from "zod/mini";
import type { ResponseOf, SentIn } from "#common/api/endpoint.ts";
import type { studyHelp } from "#common/api/study-help.ts";
import { messageOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import { API_URL } from "~/lib/api/server.ts";
import { escapeLooseSigns } from "~/lib/rich-text/clean-html.ts";
import { unescapeHtml } from "~/lib/rich-text/escape-html.ts";
import { type Child, el, fill } from "../../../../core/element.ts";
import { VorovaduZuz } from "../../../../shared/services/apiClient.ts";

interface Words {
  thinking: string;
  failed: string;
  again: string;
}

/**
 * Shows in `place` that the tutor is working, then the reply, or the error with a button that calls `again`. Returns
 * false after an error.
 */
export async function showReply(
  place: HTMLElement,
  words: Words,
  ask: () => Promise<Child>,
  again: () => void,
) {
  fill(
    place,
    el("p", { className: "line quiet", role: "status" }, el("i", { className: "spinner" }), words.thinking),
  );
  try {
    fill(place, await ask());
    return true;
  } catch (failure) {
    fill(
      place,
      el(
        "div",
        { className: "notice", role: "alert" },
        el("p", { className: "strong" }, words.failed),
        el("p", {}, messageOf(failure)),
        el("button", { className: "action compact", onclick: again }, words.again),
      ),
    );
    return false;
  }
}

type Help = (typeof studyHelp)[keyof typeof studyHelp];

/** Calls the AI service without a session and without a timeout. */
export async function aiPost<Row extends Help>(
  row: Row,
  body: SentIn<Row, "body">,
): Promise<ResponseOf<Row>> {
  const response = await fetch(API_URL + row.path, {
    method: row.method,
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(body),
  }).catch(() => {
    throw new Error(VorovaduZuz.messageFor(0, null));
  });
  const written: unknown = await response.json().catch(() => null);
  const reply = z.parse(row.response, isRecord(written) ? written : {});
  if (response.ok && reply.success) return reply as ResponseOf<Row>;
  throw new Error(reply.error || `AI service error (${response.status})`);
}

/** Returns a question's text without markup for the AI service. Formulas stay in their source form. */
export const plainText = (html: unknown) =>
  typeof html === "string"
    ? unescapeHtml(escapeLooseSigns(html).replace(/<[^>]+>/g, " "))
        .replace(/\s+/g, " ")
        .trim()
    : "";
