import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { pathToFileURL } from "node:url";
import { afterAll, expect, test } from "vitest";
import { servePages } from "./app-pages.ts";

const folder = mkdtempSync(join(tmpdir(), "vazuzevu-pages-"));
afterAll(() => rmSync(folder, { recursive: true }));
for (const path of [
  "renderer/out/index.html",
  "renderer/out/404.html",
  "renderer/out/tests/index.html",
  "renderer/out/assets/main.js",
  "renderer/out-secret/key.txt",
  "src/index.html",
  "src/shared/pages/404.html",
  "package.json",
]) {
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), path);
}
const served = async (mode: "shipping" | "legacy", url: string) => {
  const { body } = await servePages({ folder, mode, apiOrigin: "https://api.example.org" })(new URL(url));
  return body.toString();
};

test.each([
  ["app://renderer/", "renderer/out/index.html"],
  ["app://renderer/tests/", "renderer/out/tests/index.html"],
  ["app://renderer/tests?subject=crs", "renderer/out/tests/index.html"],
  ["app://renderer/assets/main.js", "renderer/out/assets/main.js"],
  ["app://renderer/assets", "renderer/out/404.html"],
  ["app://renderer/nowhere/", "renderer/out/404.html"],
  ["app://renderer/..%2F..%2Fpackage.json", "renderer/out/404.html"],
  ["app://renderer/..%2Fout-secret%2Fkey.txt", "renderer/out/404.html"],
  [`${pathToFileURL(folder)}/package.json`, "renderer/out/404.html"],
])("%s is served from %s", async (url, file) => {
  expect(await served("shipping", url)).toBe(file);
});

test("with the legacy pages, only their own files are served", async () => {
  const files = ["src/index.html", "src/nowhere.html", "package.json"].map((path) =>
    served("legacy", `${pathToFileURL(folder)}/${path}`),
  );
  expect(await Promise.all(files)).toEqual([
    "src/index.html",
    "src/shared/pages/404.html",
    "src/shared/pages/404.html",
  ]);
});

test("at the address of a missing page, the not-found page still finds its own files", async () => {
  const notFound = join(folder, "src/shared/pages/404.html");
  writeFileSync(notFound, "<head></head>");
  const page = await served("legacy", `${pathToFileURL(folder)}/src/features/student/nowhere.html`);
  expect(page).toContain(`<base href="${pathToFileURL(dirname(notFound)).pathname}/">`);
});
