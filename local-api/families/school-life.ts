import { Hono } from "hono";
import type { Backend } from "../backend.ts";

/** What a school shares with its students; no account here belongs to one. */
export const schoolLife = ({ sessions }: Backend) =>
  new Hono().get("/school-life/feed", (context) => {
    sessions.current(context);
    return context.json({ member: false });
  });
