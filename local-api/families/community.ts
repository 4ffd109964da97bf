import { Hono } from "hono";
import type { Backend } from "../backend.ts";
import { openCircle } from "../circle/circle.ts";
import { hubs } from "../circle/hubs.ts";
import { me } from "../circle/me.ts";
import { people } from "../circle/people.ts";
import { posts } from "../circle/posts.ts";
import { questions } from "../circle/questions.ts";

/** Circle, with the community of `content/world/community.yaml`. */
export function community(backend: Backend) {
  const circle = openCircle(backend);
  return new Hono()
    .route("/", posts(circle))
    .route("/", questions(circle))
    .route("/", hubs(circle))
    .route("/", people(circle, backend.store))
    .route("/", me(circle, backend.store));
}
