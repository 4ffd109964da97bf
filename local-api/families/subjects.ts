import { setTimeout as wait } from "node:timers/promises";
import type { Context } from "hono";
import { subjects as endpoints } from "#common/api/subjects.ts";
import { SUBJECTS, type Subject } from "#common/subjects.ts";
import type { Backend } from "../backend.ts";
import type { Editions } from "../editions.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

/** Path of the download links. A real server would use another host. */
const PACKAGES = "/content/packages/:id";

export const subjects = ({ content, editions, sessions, switches }: Backend) =>
  routesFor(endpoints, {
    catalog() {
      const offered = SUBJECTS.filter(({ slug }) => content.slugs.includes(slug));
      return { subjects: offered.map((subject) => catalogEntry(subject, editions)) };
    },
    updates({ query }) {
      const updates = query.subjects.map((subject, position) => {
        const version = String(editions.current(subject).version);
        return { subject, version, hasUpdate: version !== query.versions[position] };
      });
      return { updates };
    },
    packageLink({ body: { subjectSlug, lean }, context }) {
      // The legacy pages call this without a session and get the old format.
      if (lean) sessions.current(context);
      const envelope = switches.envelope ?? (lean ? 3 : 1);
      const { id, key, file, checksum, version } = editions.sealed(subjectSlug, envelope);
      return {
        signedUrl: new URL(`/api${PACKAGES.replace(":id", id)}`, context.req.url).href,
        packageKey: key,
        checksum: switches.checksum === "wrong" ? "0".repeat(64) : checksum,
        version: String(version),
        fileSize: file.length,
      };
    },
    image({ params: { name } }) {
      const image = /^[0-9a-f]{64}\.[a-z]+$/.test(name) && content.image(name);
      if (!image) throw httpError(404);
      return new Response(image);
    },
  }).get(PACKAGES, (context) => {
    const sealed = editions.package(context.req.param("id"));
    if (!sealed) throw httpError(403);
    if (sealed.version !== editions.current(sealed.slug).version) throw httpError(409);
    const { cut } = switches;
    switches.cut = 0;
    return partOf(Buffer.from(sealed.file), context, cut);
  });

function catalogEntry({ slug, name, look }: Subject, editions: Editions) {
  const { version, payload } = editions.current(slug);
  const count = (rows: unknown[] = []) => rows.length;
  return {
    slug,
    name,
    icon: look.icon,
    color: look.accent,
    bgLight: look.light,
    version: String(version),
    hasContent: true,
    hasPackage: true,
    fileSize: editions.sealed(slug, 1).file.length,
    leanFileSize: editions.sealed(slug, 3).file.length,
    questionCount: count(payload.questions),
    counts: {
      questions: count(payload.questions),
      flashcards: count(payload.flashcards),
      syllabus: count(payload.syllabus),
      library: count(payload.library),
    },
  };
}

/** Returns the file or the requested range. With `cut`, the connection breaks after that many bytes. */
function partOf(file: Uint8Array<ArrayBuffer>, context: Context, cut: number) {
  const [, from] = /^bytes=(\d+)-$/.exec(context.req.header("range") ?? "") ?? [];
  const start = Number(from ?? 0);
  if (start >= file.length) throw httpError(416);
  const rest = file.subarray(start);
  return context.body(cut > 0 ? ReadableStream.from(brokenOff(rest, cut)) : rest, from ? 206 : 200, {
    "Content-Type": "application/octet-stream",
    "Content-Length": String(rest.length),
    ...(from && { "Content-Range": `bytes ${start}-${file.length - 1}/${file.length}` }),
  });
}

async function* brokenOff(bytes: Uint8Array, length: number) {
  yield bytes.subarray(0, length);
  // Delayed, because an immediate error would become an error response, and an early one could overtake the data.
  await wait(500);
  throw new Error("The connection broke off, as the switch asked.");
}
