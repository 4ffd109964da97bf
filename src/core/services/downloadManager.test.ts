import { beforeEach, expect, test, vi } from "vitest";
import { KEY, offerPackage, openBank, SHIPPED } from "#tests/packages.ts";
import { answerRequests } from "#tests/server.ts";
import { sealFirst, sealSecond, sealThird } from "../../../local-api/package-sealing.ts";
import { downloadSubject } from "./downloadManager.ts";

const BOTH = { questions: [{ id: "ask 1" }, { id: "ask 2" }], flashcards: [{ id: "Ọ̀rọ̀" }] };

let installed: ReturnType<typeof openBank>;
let steps: [percent: number, text: string][];
beforeEach(() => {
  installed = openBank();
  steps = [];
  // Retries wait for seconds, which this test skips.
  const later = setTimeout;
  vi.stubGlobal("setTimeout", (run: () => void, ms: number) => later(run, ms > 5000 ? ms : 0));
});

const download = (subject: string) =>
  downloadSubject(subject, (percent, text) => void steps.push([percent, text]));

test.each([
  ["first", sealFirst(BOTH, KEY)],
  ["second", sealSecond(BOTH, KEY)],
  [
    "third",
    sealThird(
      [{ questions: BOTH.questions.slice(0, 1) }, { ...BOTH, questions: BOTH.questions.slice(1) }],
      KEY,
    ),
  ],
])(
  "a package of the %s version is installed as the server's own, without a session",
  async (_version, file) => {
    localStorage.setItem("vazuzevu_token", "secret");
    const calls = await offerPackage(file);
    expect(await download("Further Math")).toEqual({
      usedFallback: false,
      installed: { version: "7", questions: 2, flashcards: 1 },
    });
    expect(installed).toEqual({ "further-mathematics": { ...BOTH, source: "server", version: "7" } });
    expect(calls[0]?.body).toMatchObject({ subjectSlug: "further-mathematics" });
    expect(calls.map(({ headers }) => headers.get("authorization"))).toEqual([null, null]);
    expect(steps.at(-1)).toEqual([100, "Done"]);
  },
);

const changed = sealSecond(BOTH, KEY).replace(
  /"authTag":"(.)/,
  (_, digit) => `"authTag":"${digit === "0" ? 1 : 0}`,
);

test.each([
  ["does not open", () => offerPackage(changed)],
  ["was damaged on its way", () => offerPackage(sealSecond(BOTH, KEY), { checksum: undefined })],
  ["has no questions", () => offerPackage(sealSecond({ questions: [] }, KEY))],
])(
  "in place of a package that %s stands the shipped copy, unless the subject is here",
  async (_fault, prepare) => {
    const calls = await prepare();
    expect(await download("Biology")).toEqual({
      usedFallback: true,
      installed: { version: "local", questions: 1, flashcards: 0 },
    });
    expect(installed).toEqual({ biology: SHIPPED });
    expect(calls.filter(({ path }) => path === "/content/download-url")).toHaveLength(3);
    expect(steps).toContainEqual([5, "Retrying biology (2/2)..."]);

    installed.biology = BOTH;
    expect(await download("Biology")).toEqual({ usedFallback: true });
    expect(installed).toEqual({ biology: BOTH });
  },
);

test("if neither the server nor the application has the subject, the error gives both reasons", async () => {
  // For a missing file, the application serves its 404 page with status 200.
  answerRequests(({ path }) =>
    path === "/content/download-url" ? [503, { error: "Busy" }] : [200, "<!doctype html>", "text/html"],
  );
  await expect(download("Music")).rejects.toThrow("No local bundle for music (404). Server: Busy");
  await expect(download("../../secrets")).rejects.toThrow("(404)");
});

test("the error names the damaged piece of a package", async () => {
  const pieces = [1, 2, 3].map((id) => ({ questions: [{ id }] }));
  const envelope = JSON.parse(sealThird(pieces, KEY));
  envelope.chunks[2].data = envelope.chunks[1].data;
  await offerPackage(JSON.stringify(envelope));
  await expect(download("Music")).rejects.toThrow("Content package is damaged (piece 3 of 3)");
  expect(steps.map(([percent]) => percent)).toEqual(expect.arrayContaining([0, 5, 85, 86, 90, 93, 95]));
});
