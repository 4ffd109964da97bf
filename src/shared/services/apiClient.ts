import type { StoredUser } from "#common/api/auth.ts";
import { isRecord } from "#common/is-record.ts";
import { KEYS } from "#common/session-keys.ts";
import { authFetch } from "~/lib/api/auth-fetch.ts";
import { API_URL, isWebPage, REQUEST_TIMEOUT_MS } from "~/lib/api/server.ts";
import { dropSession, getToken, sessionHeaders, saveSession as signIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { endSession, SIGN_IN_AGAIN } from "./end-session.ts";

/** What every request ends in: these pages are never thrown at. */
interface ApiResult<Data = unknown> {
  ok: boolean;
  /** 0 when no answer arrived. */
  status: number;
  data: Data | null;
  /** What to tell the student; null when all went well. */
  error: string | null;
}

interface ApiOptions {
  method?: string;
  headers?: Record<string, string>;
  /** A record goes as JSON, a text as it is. */
  body?: unknown;
  timeoutMs?: number;
  /** For what is sent while the page makes way for the next one. Nobody learns how it went. */
  outlivesPage?: boolean;
}

/** A sign-in's answer. */
interface SignedIn {
  accessToken?: string;
  refreshToken?: string;
  expiresAt?: number;
  sessionId?: string;
  user?: { id?: string; email?: string; phone?: string; name?: string; fullName?: string };
}

/** The server's road for these pages. */
export const VorovaduZuz = {
  API_URL,
  KEYS: {
    token: KEYS.TOKEN,
    refresh: KEYS.REFRESH,
    expiry: KEYS.TOKEN_EXPIRY,
    session: KEYS.SESSION_ID,
    user: KEYS.USER,
    role: stored.role.key,
  },
  authHeaders,
  saveSession,
  clearSession: dropSession,
  apiFetch,
  messageFor,
};

async function apiFetch<Data = unknown>(path: string, options: ApiOptions = {}): Promise<ApiResult<Data>> {
  const { method = "GET", headers, body } = options;
  const token = getToken();
  const limit = AbortSignal.timeout(options.timeoutMs || REQUEST_TIMEOUT_MS);
  try {
    const response = await authFetch(path.startsWith("http") ? path : API_URL + path, {
      method,
      headers: { "Content-Type": "application/json", ...headers },
      body: body === undefined || typeof body === "string" ? body : JSON.stringify(body),
      signal: limit,
      keepalive: options.outlivesPage,
    });
    if (isWebPage(response)) throw new Error("a web page in the answer's place");
    const { ok, status } = response;
    const data = (await response.json().catch(() => null)) as Data | null;
    const isEnded = status === 401 && ENDINGS.has(codeOf(data));
    // A sign-in may have been completed meanwhile.
    if (isEnded && getToken() === token) endSession(messageFor(status, data));
    return { ok, status, data, error: ok ? null : messageFor(status, data) };
  } catch {
    return { ok: false, status: 0, data: null, error: limit.aborted ? TOO_SLOW : NO_CONNECTION };
  }
}

function authHeaders(extra: Record<string, string> = {}): Record<string, string> {
  return { "Content-Type": "application/json", ...extra, ...sessionHeaders() };
}

const SIGNED_OUT_ELSEWHERE = "You were signed out because this account was used on another device.";
const SESSION_EXPIRED = "Your session has expired. Please sign in again.";
const TOO_SLOW = "This is taking longer than expected. Check your internet connection and try again.";
const NO_CONNECTION = "No connection. Check your internet and try again.";

const ENDINGS = new Map<unknown, string>([
  ["SESSION_REVOKED", SIGNED_OUT_ELSEWHERE],
  ["SESSION_MISSING", SESSION_EXPIRED],
]);

function messageFor(status: number, body: unknown) {
  const ending = ENDINGS.get(codeOf(body));
  if (ending) return ending;
  if (status === 0) return NO_CONNECTION;
  if (status === 401) return SIGN_IN_AGAIN;
  if (status === 429) return "Too many attempts. Please wait a moment and try again.";
  if (status >= 500) return "Vazuzevu is having trouble right now. Please try again shortly.";
  return (isRecord(body) && textOf(body.error)) || "That did not work. Please try again.";
}

const codeOf = (body: unknown) => (isRecord(body) ? body.code : undefined);
const textOf = (value: unknown) => (typeof value === "string" ? value : "");

/**
 * Signs in: the records of this account take the place of those of whoever was here before. Fails with a sentence
 * when this computer has no room for them, as half a session would mix two accounts.
 */
function saveSession(data: SignedIn | null | undefined, userOverrides: Partial<StoredUser> = {}) {
  if (!data?.accessToken) return;
  const { id = "", email = "", phone = "", name, fullName } = data.user ?? {};
  const user = {
    id,
    email,
    phone,
    name: name || fullName || "",
    fullName: name || fullName || "",
    role: "student",
    ...userOverrides,
  };
  signIn(data.accessToken, data.refreshToken, data.expiresAt, user, data.sessionId);
  stored.role.keep("student");
}
