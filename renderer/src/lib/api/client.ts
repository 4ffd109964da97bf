import { SUPPORT_EMAIL } from "#common/settings.ts";
import { getToken, sessionHeaders } from "../session/session.ts";
import {
  API_URL,
  isUnauthenticatedEndpoint,
  isWebPage,
  LARGE_REQUEST_TIMEOUT_MS,
  REQUEST_TIMEOUT_MS,
} from "./config.ts";
import { idleTimeout } from "./idle-timeout.ts";
import { nativeFetch } from "./native-fetch.ts";
import { refreshAccessToken, renewExpiringToken } from "./renewal.ts";
import {
  askToSignIn,
  canBackgroundCallsEndSession,
  type Ending,
  endingIn,
  endSession,
  logAuth,
  stopAskingAfter,
} from "./session-end.ts";
import { WRONG_DATE, whyUnreachable } from "./why-failed.ts";

export interface RequestOptions {
  headers?: Record<string, string>;
  signal?: AbortSignal;
  /** The session isn't ended here, unless the page has set its own handler (`endSessionsBy`). The student is only asked. */
  skipAuthRedirect?: boolean;
  /** Sent instead of the stored session, which this call then neither renews nor ends. */
  token?: string;
  /** For public endpoints: sends no session, and neither renews nor ends it. */
  isAnonymous?: boolean;
  /** For files: uses a longer timeout. */
  isLarge?: boolean;
  /** For images and sound. Other responses are parsed by their content type. */
  as?: "blob";
}

type Options = RequestOptions | Record<string, string>;

/** Calls resolve to the parsed response, or reject with an `ApiError` whose message is for the student. */
const apiClient = {
  get: <T>(path: string, options?: Options) => dataOf<T>("GET", path, undefined, options),
  post: <T>(path: string, data?: unknown, options?: Options) => dataOf<T>("POST", path, data, options),
  put: <T>(path: string, data?: unknown, options?: Options) => dataOf<T>("PUT", path, data, options),
  patch: <T>(path: string, data?: unknown, options?: Options) => dataOf<T>("PATCH", path, data, options),
  delete: <T>(path: string, options?: Options, data?: unknown) => dataOf<T>("DELETE", path, data, options),
};

export default apiClient;

export class ApiError extends Error {
  override name = "ApiError";

  /** `status` is 0 and `data` null if there was no response. */
  constructor(
    readonly status: number,
    readonly data: unknown,
    message = `Request failed with status ${status}`,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }

  get isNetworkError() {
    return this.status === 0;
  }

  /** True if there was a response, but a web page or broken JSON. The message says that there is no connection. */
  get isGarbled() {
    return this.cause instanceof SyntaxError;
  }

  /** False if the server took too long to respond, which may also be the server's fault. */
  get isUnreachable() {
    return this.message === NO_CONNECTION || this.message === WRONG_DATE;
  }

  get isSuspended() {
    return isSuspension(this.status, this.data);
  }

  /** True if the session has expired, and the connection was lost while renewing it. The student needn't sign in. */
  get isRenewalLost() {
    return this.message === CANNOT_RENEW;
  }
}

interface Call extends RequestOptions {
  method: string;
  path: string;
  body: string | undefined;
}

async function dataOf<T>(...given: Parameters<typeof request>) {
  return { data: (await request(...given)).data as T };
}

export function request(method: string, path: string, data?: unknown, options: Options = {}) {
  return send({ ...readOptions(options), method, path, body: JSON.stringify(data) });
}

/** Accepts options, or a plain object of headers. */
function readOptions(given: Options): RequestOptions {
  const isOptions = "headers" in given || "skipAuthRedirect" in given || "signal" in given;
  return isOptions ? given : { headers: given as Record<string, string> };
}

interface Answer {
  ok: boolean;
  status: number;
  data: unknown;
  /** The response's ETag. */
  version: string | undefined;
}

async function send(call: Call, isRetry = false): Promise<Answer> {
  const needsSession = !call.token && !call.isAnonymous && !isUnauthenticatedEndpoint(call.path);
  if (needsSession && !isRetry) await renewExpiringToken();

  const token = getToken();
  const answer = await exchange(call);
  const { ok, status, data } = answer;
  if (ok) {
    stopAskingAfter(call.path);
    return answer;
  }
  if (!needsSession) throw new ApiError(status, data, textOf(data));

  const refusal = refusalOf(status, data, isRetry);
  if (refusal.ends === "refresh-invalid") {
    const renewal = await refreshAccessToken();
    if (renewal === "ok") return send(call, true);
    if (renewal === "unavailable") {
      logAuth("refresh-unavailable");
      throw new ApiError(status, data, CANNOT_RENEW);
    }
  }
  // Only the first failing call ends the session, and never a newer one.
  if (refusal.ends && token && getToken() === token) {
    const canEnd = !call.skipAuthRedirect || canBackgroundCallsEndSession();
    (canEnd ? endSession : askToSignIn)(refusal.ends, refusal.message, call.path);
  }
  throw new ApiError(status, data, refusal.message);
}

/**
 * 2 KB a second, as on a phone's weakest connection. A mock examination has 170 KB: with the usual limit it would be
 * sent again and again, and never arrive.
 */
const SLOW_UPLOAD_BYTES_PER_MS = 2;
export const slowestUploadMs = (body = "") => Math.ceil(body.length / SLOW_UPLOAD_BYTES_PER_MS);

async function exchange(call: Call): Promise<Answer> {
  const { method, path, headers, signal, isLarge, body, as } = call;
  const limit = idleTimeout(
    isLarge ? LARGE_REQUEST_TIMEOUT_MS : Math.max(REQUEST_TIMEOUT_MS, slowestUploadMs(body)),
    signal,
  );
  try {
    const response = await nativeFetch(API_URL + path, {
      method,
      headers: { "Content-Type": "application/json", ...headers, ...sessionOf(call) },
      body,
      signal: limit.signal,
    });
    const { status } = response;
    return {
      ok: response.ok || status === UNCHANGED,
      status,
      data: await bodyOf(listenedTo(response, limit.onData, limit.signal), as),
      version: response.headers.get("etag") ?? undefined,
    };
  } catch (cause) {
    throw new ApiError(0, null, limit.signal.aborted ? TOO_SLOW : whyUnreachable(NO_CONNECTION), { cause });
  } finally {
    limit.end();
  }
}

function sessionOf({ token, isAnonymous }: Call): Record<string, string> {
  if (isAnonymous) return {};
  return token ? { Authorization: `Bearer ${token}` } : sessionHeaders();
}

function listenedTo(response: Response, onData: () => void, signal: AbortSignal) {
  // Browsers give these responses an empty body, but the `Response` constructor doesn't allow one.
  if (!response.body || isEmpty(response)) return response;
  const listener = new TransformStream<Uint8Array, Uint8Array>({
    start: (answer) => signal.addEventListener("abort", () => answer.error(signal.reason)),
    transform(piece, answer) {
      onData();
      answer.enqueue(piece);
    },
  });
  return new Response(response.body.pipeThrough(listener), response);
}

const EMPTY = 204;
/** The status if the cached version is current. */
export const UNCHANGED = 304;
const isEmpty = ({ status }: Response) => status === EMPTY || status === UNCHANGED;

function bodyOf(response: Response, as: RequestOptions["as"]): Promise<unknown> {
  const { ok, headers } = response;
  if (isWebPage(response)) throw new SyntaxError("a web page in the answer's place");
  if (ok && as === "blob") return response.blob();
  const isJson = headers.get("content-type")?.includes("application/json") && !isEmpty(response);
  return isJson ? response.json() : response.text();
}

/** Returns the message for an error response, and the reason if it ends the session. */
function refusalOf(
  status: number,
  data: unknown,
  isRetry: boolean,
): { message: string | undefined; ends?: undefined } | { message: string; ends: Ending } {
  const text = textOf(data);
  if (status === 503) return { message: text ?? BRIEFLY_UNAVAILABLE };
  if (isSuspension(status, data)) {
    return { message: text ?? SUSPENDED, ends: "account-suspended" };
  }
  if (status !== 401) return { message: text };
  const ends = endingIn(data);
  if (ends) return { message: ends === "session-revoked" ? SIGNED_IN_ELSEWHERE : SIGN_IN_AGAIN, ends };
  return { message: text ?? SIGN_IN_AGAIN, ends: isRetry ? "rejected-after-refresh" : "refresh-invalid" };
}

const isSuspension = (status: number, data: unknown) =>
  status === 403 && (data as Failure)?.code === "ACCOUNT_SUSPENDED";

type Failure = { code?: unknown; error?: unknown; message?: unknown } | null | undefined;

function textOf(data: unknown) {
  const { error, message } = (data as Failure) ?? {};
  return [error, message].find((text): text is string => typeof text === "string" && text !== "");
}

const SIGNED_IN_ELSEWHERE = "Signed out because this account signed in on another device.";
const SIGN_IN_AGAIN = "Please sign in again.";
const SUSPENDED = `This account is no longer active. Please contact support at ${SUPPORT_EMAIL}.`;
const BRIEFLY_UNAVAILABLE = "Vazuzevu is briefly unavailable. Please try again in a moment.";
const CANNOT_RENEW = "Could not reach Vazuzevu to renew your session. Check your connection and try again.";
const TOO_SLOW = "The server took too long to respond. Check your connection and try again.";
const NO_CONNECTION = "No connection. Check your internet and try again.";
