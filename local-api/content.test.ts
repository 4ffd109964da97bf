import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import type { Account } from "./accounts.ts";
import { openBackend } from "./backend.ts";
import type { PublishedContent } from "./published-content.ts";
import { STUDENT } from "./seed.ts";
import { localApi } from "./server.ts";
import { openStore } from "./store.ts";
import { syncLedger } from "./sync-ledger.ts";

interface Link {
  signedUrl: string;
  checksum: string;
  version: string;
  fileSize: number;
}

/** Biology with these notes, and one question for each. */
function biology(notes: Record<string, string>): PublishedContent {
  const rows = Object.entries(notes).map(([id, content]) => ({ id, content }));
  const payload = { questions: rows, questionGroups: [], flashcards: [], syllabus: [], library: rows };
  const synced = rows.map((row) => {
    return {
      type: "library_item",
      id: `server-${row.id}`,
      localId: row.id,
      subjectSlug: "biology",
      payload: row,
    };
  });
  const subject = { payload, synced, digest: JSON.stringify(notes) };
  return {
    slugs: ["biology"],
    subject: (slug) => (slug === "biology" ? subject : undefined),
    image: () => undefined,
  };
}

test("an interrupted package download resumes with a new link, unless the version has changed", async () => {
  const backend = openBackend(undefined, biology({ cells: "Cells", roots: "Roots" }));
  const api = localApi(backend);
  const { accessToken } = backend.sessions.start(backend.accounts.byEmail(STUDENT.email) as Account);
  const headers = { Authorization: `Bearer ${accessToken}` };
  const call = (path: string, init?: RequestInit) => api.request(`http://127.0.0.1${path}`, init);
  const newLink = async () => {
    const body = JSON.stringify({ subjectSlug: "biology", lean: true });
    return (await (
      await call("/api/content/download-url", { method: "POST", headers, body })
    ).json()) as Link;
  };
  const [first, later] = [await newLink(), await newLink()];
  const from = (start: number) =>
    call(new URL(later.signedUrl).pathname, { headers: { Range: `bytes=${start}-` } });

  const start = (await (await call(new URL(first.signedUrl).pathname)).text()).slice(0, 100);
  const rest = await from(100);
  expect(rest.status).toBe(206);
  expect(rest.headers.get("Content-Range")).toBe(`bytes 100-${later.fileSize - 1}/${later.fileSize}`);
  const whole = start + (await rest.text());
  expect(createHash("sha256").update(whole).digest("hex")).toBe(first.checksum);
  expect((await from(later.fileSize)).status).toBe(416);

  await call("/api/switches?publish=biology&questions=1");
  expect((await from(100)).status).toBe(409);
  expect((await newLink()).version).toBe(`${Number(first.version) + 1}`);
  expect(await (await call("/api/content/subjects-meta")).json()).toMatchObject({
    subjects: [{ slug: "biology", version: `${Number(first.version) + 1}`, questionCount: 1 }],
  });
});

test("a computer receives the changes since its last request, page by page", () => {
  const store = openStore();
  const asked = (ledger: ReturnType<typeof syncLedger>, since: string) => {
    const { items, deletions, cursor, hasMore } = ledger.page(["library_item"], since, 2);
    return {
      sent: items.map(({ localId }) => localId),
      gone: deletions.map(({ id }) => id),
      cursor,
      hasMore,
    };
  };

  const before = syncLedger(store, biology({ cells: "Cells", roots: "Roots", leaves: "Leaves" }));
  const first = asked(before, "1970-01-01T00:00:00.000Z");
  expect(first).toMatchObject({ sent: ["cells", "roots"], hasMore: true });
  const second = asked(before, first.cursor);
  expect(second).toMatchObject({ sent: ["leaves"], hasMore: false });
  expect(asked(before, second.cursor)).toEqual({ sent: [], gone: [], cursor: second.cursor, hasMore: false });

  const after = syncLedger(store, biology({ cells: "Cells, revised", leaves: "Leaves" }));
  expect(asked(after, second.cursor)).toMatchObject({ sent: ["cells"], gone: ["roots"], hasMore: false });
});
