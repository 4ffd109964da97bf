import { expect, test } from "vitest";
import { syllabus as endpoints } from "#common/api/syllabus.ts";
import { openBackend } from "../backend.ts";
import { localApi } from "../server.ts";

test("a syllabus has the same hash as in the manifest, so that computers don't download it again", async () => {
  const api = localApi(openBackend());
  const ask = async (path: string) => (await api.request(`/api/syllabus/${path}`)).json();
  const { documents } = endpoints.manifest.response.parse(await ask("manifest"));
  expect(documents.length).toBeGreaterThan(10);
  for (const { authority, classLevel, subject, sha256 } of documents) {
    const path = [authority, classLevel, subject].filter(Boolean).join("/");
    const { release, outline } = endpoints.document.response.parse(await ask(path));
    expect(release.sha256).toBe(sha256);
    expect(outline[0]?.marker).toMatch(/^(A|I|1\.)$/);
    const ids = outline.map(({ id }) => id);
    expect(outline.every(({ parent }) => !parent || ids.includes(parent))).toBe(true);
  }
});
