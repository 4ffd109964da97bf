import { readFile, stat } from "node:fs/promises";
import { dirname, extname, join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import type { ServedFile } from "../shell/interface.ts";
import type { Application } from "./application.ts";
import { isInsideRoot } from "./url-safety.ts";

const TYPES: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".txt": "text/plain; charset=utf-8",
  ".svg": "image/svg+xml; charset=utf-8",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".webp": "image/webp",
  ".ico": "image/x-icon",
  ".woff2": "font/woff2",
  ".mp3": "audio/mpeg",
  ".m4a": "audio/mp4",
  ".ogg": "audio/ogg",
  ".wav": "audio/wav",
  ".wasm": "application/wasm",
};

type Run = Pick<Application, "folder" | "mode" | "apiOrigin">;

/** Serves the built pages: those of `renderer`, or in a legacy run those of `src`. */
export const servePages =
  ({ folder, mode, apiOrigin }: Run) =>
  async (url: URL): Promise<ServedFile> => {
    const exported = join(folder, "renderer/out");
    const legacy = mode === "legacy" && url.protocol === "file:" ? fileURLToPath(url) : undefined;
    const file = legacy
      ? await legacyFile(join(folder, "src"), legacy)
      : await exportedFile(exported, decodeURIComponent(url.pathname));
    const type = TYPES[extname(file)] ?? "application/octet-stream";
    const body = await readFile(file);
    return {
      type,
      body: extname(file) === ".html" ? Buffer.from(atHome(nameApi(body.toString(), apiOrigin))) : body,
      isImmutable: isInsideRoot(join(exported, "assets"), file),
    };

    /** Adds a base address, so that a page served at another path still finds its relative files. */
    function atHome(page: string) {
      if (!legacy || legacy === file) return page;
      return page.replace("<head>", `<head><base href="${pathToFileURL(dirname(file)).pathname}/">`);
    }
  };

/** Inserts the API's address, which differs between runs from the sources. */
export const nameApi = (page: string, apiOrigin: string) =>
  page.replace('name="api-origin" content=""', `name="api-origin" content="${apiOrigin}"`);

/** Finds the built file for a path. Each route is a folder with an index page. */
async function exportedFile(root: string, path: string) {
  const notFound = join(root, "404.html");
  const wanted = join(root, path, path.endsWith("/") ? "index.html" : "");
  if (!isInsideRoot(root, wanted)) return notFound;
  // Reloads and links often lack the trailing slash.
  const route = wanted.replace(/[/\\]+$/, "");
  for (const file of [wanted, `${route}.html`, join(route, "index.html")]) {
    if (await isFile(file)) return file;
  }
  return notFound;
}

async function legacyFile(root: string, wanted: string) {
  const isThere = isInsideRoot(root, wanted) && (await isFile(wanted));
  return isThere ? wanted : join(root, "shared/pages/404.html");
}

const isFile = (path: string) =>
  stat(path).then(
    (found) => found.isFile(),
    () => false,
  );
