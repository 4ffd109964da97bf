import { setTimeout as wait } from "node:timers/promises";
import { type Context, Hono } from "hono";
import * as z from "zod";
import { SUBJECTS, type Subject } from "#common/subjects.ts";
import type { Backend } from "../backend.ts";
import { bodyOf, queryOf } from "../checked.ts";
import type { Editions } from "../editions.ts";
import { refusal } from "../refusal.ts";

const list = z.string().transform((text) => text.split(",").filter(Boolean));

/** The catalog of subjects, their packages and their images. */
export const subjects = ({ content, editions, sessions, switches }: Backend) =>
  new Hono()
    .get("/content/subjects-meta", (context) => {
      const offered = SUBJECTS.filter(({ slug }) => content.slugs.includes(slug));
      return context.json({ subjects: offered.map((subject) => catalogEntry(subject, editions)) });
    })
    .get("/content/check-updates", (context) => {
      const asked = queryOf(context, z.object({ subjects: list, versions: list }));
      const updates = asked.subjects.map((subject, position) => {
        const version = String(editions.current(subject).version);
        return { subject, version, hasUpdate: version !== asked.versions[position] };
      });
      return context.json({ updates });
    })
    .post("/content/download-url", async (context) => {
      sessions.current(context);
      const wanted = z.object({ subjectSlug: z.string(), lean: z.boolean().default(false) });
      const { subjectSlug, lean } = await bodyOf(context, wanted);
      const { id, key, file, checksum, version } = editions.sealed(
        subjectSlug,
        switches.envelope ?? (lean ? 3 : 1),
      );
      return context.json({
        signedUrl: new URL(`/api/content/packages/${id}`, context.req.url).href,
        packageKey: key,
        checksum: switches.checksum === "wrong" ? "0".repeat(64) : checksum,
        version,
        fileSize: file.length,
      });
    })
    .get("/content/packages/:id", (context) => {
      const sealed = editions.package(context.req.param("id"));
      if (!sealed) throw refusal(403);
      if (sealed.version !== editions.current(sealed.slug).version) throw refusal(409);
      const { cut } = switches;
      switches.cut = 0;
      return partOf(Buffer.from(sealed.file), context, cut);
    })
    .get("/content/image/:name{[0-9a-f]{64}\\.[a-z]+}", (context) => {
      const image = content.image(context.req.param("name"));
      return image ? context.body(image) : context.notFound();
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
    version,
    hasContent: true,
    hasPackage: true,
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

/** The file, or what is still missing of it. With `cut` the connection breaks off after so many bytes. */
function partOf(file: Uint8Array<ArrayBuffer>, context: Context, cut: number) {
  const [, from] = /^bytes=(\d+)-$/.exec(context.req.header("range") ?? "") ?? [];
  const start = Number(from ?? 0);
  if (start >= file.length) throw refusal(416);
  const rest = file.subarray(start);
  return context.body(cut > 0 ? ReadableStream.from(brokenOff(rest, cut)) : rest, from ? 206 : 200, {
    "Content-Type": "application/octet-stream",
    "Content-Length": String(rest.length),
    ...(from && { "Content-Range": `bytes ${start}-${file.length - 1}/${file.length}` }),
  });
}

async function* brokenOff(bytes: Uint8Array, length: number) {
  yield bytes.subarray(0, length);
  // An error that comes at once turns into an answer of its own; one that comes soon can overtake the bytes.
  await wait(500);
  throw new Error("The connection broke off, as the switch asked.");
}
