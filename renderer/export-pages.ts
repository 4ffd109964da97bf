import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin, Rolldown } from "vite";

/**
 * Copies the built page to the path of each route, as the window requests a document there. Each copy preloads the
 * route's own files.
 */
export function exportPages(): Plugin {
  return {
    name: "export-pages",
    apply: "build",
    writeBundle({ dir = "" }, bundle) {
      const page = readFileSync(join(dir, "index.html"), "utf8");
      const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
      const entry = chunks.find((chunk) => chunk.isEntry)?.fileName ?? "";
      for (const chunk of chunks) {
        const route = chunk.isEntry ? "404.html" : routeOf(chunk);
        if (route === undefined) continue;
        mkdirSync(join(dir, route, ".."), { recursive: true });
        writeFileSync(join(dir, route), paintedFirst(page, entry, filesOf(chunk, chunks)));
      }
    },
  };
}

const routeOf = ({ facadeModuleId }: Rolldown.OutputChunk) => {
  const [, folder] = facadeModuleId?.match(/\/src\/app\/(.*)page\.tsx$/) ?? [];
  return folder === undefined ? undefined : `${folder}index.html`;
};

function filesOf(chunk: Rolldown.OutputChunk, chunks: Rolldown.OutputChunk[], found = new Set<string>()) {
  if (found.has(chunk.fileName)) return found;
  found.add(chunk.fileName);
  for (const needed of chunks) {
    if (chunk.imports.includes(needed.fileName)) filesOf(needed, chunks, found);
  }
  return found;
}

/**
 * Delays the scripts until the splash screen is painted, as loading them takes a while on small computers. There is a
 * timeout, because a hidden window doesn't paint.
 */
const paintedFirst = (page: string, entry: string, files: Set<string>) =>
  page.replace(/ *<script type="module" .*\n/, "").replace(
    "</body>",
    `${[...files].map((file) => `  <link rel="modulepreload" crossorigin href="/${file}">`).join("\n  ")}
    <script>
      (function start(run) {
        requestAnimationFrame(() => setTimeout(run));
        setTimeout(run, 3000);
      })(() => import("/${entry}"));
    </script>
  </body>`,
  );
