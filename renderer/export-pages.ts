import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin, Rolldown } from "vite";

/**
 * The window asks for a document at each route's own address, so each route gets a copy of the one page.
 * It names the route's own files too, which are then there by the time that the page's script asks for them.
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
 * Reading the scripts takes a small computer a while: the student sees the splash before that, not after.
 * A window that nobody sees paints nothing, so it is not waited for for ever.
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
