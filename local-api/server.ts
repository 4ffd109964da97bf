import { Hono } from "hono";

/** The REST API as the application needs it, for development, trials and end-to-end tests. */
export function localApi() {
  const api = new Hono().basePath("/api");
  api.get("/health", (context) => context.json({ ok: true }));
  return api;
}
