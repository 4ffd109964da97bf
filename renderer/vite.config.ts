import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin, type Rolldown } from "vite";
import { DEVELOPMENT_SERVER } from "#common/settings.ts";
import { nameApi } from "../main/services/app-pages.ts";
import { runSettings } from "../main/services/run-settings.ts";
import { exportPages } from "./export-pages.ts";

const root = dirname(fileURLToPath(import.meta.url));
const development = new URL(DEVELOPMENT_SERVER);

/** Each file is a question to the main process, so what pages share comes in one. */
const everyPage = { name: "start", tags: ["$initial" as const], priority: 2 };
const mostPages = {
  name: (module: string, graph: Rolldown.ChunkingContext) => (setsFormulas(module, graph) ? null : "shared"),
  debugName: "shared",
  minShareCount: 3,
  priority: 1,
};
/** Half of the pages show no formula, and what sets them is larger than all else that pages share. */
const pagesWithFormulas = { name: "formulas", minShareCount: 3 };

/** Whether a file that holds this module would bring the typesetter along. */
function setsFormulas(module: string, graph: Rolldown.ChunkingContext, seen = new Set<string>()): boolean {
  if (seen.has(module)) return false;
  seen.add(module);
  if (module.includes("/katex/")) return true;
  const needed = graph.getModuleInfo(module)?.importedIds ?? [];
  return needed.some((other) => setsFormulas(other, graph, seen));
}

export default defineConfig({
  root,
  base: "/",
  plugins: [tailwindcss(), react(), exportPages(), apiOfThisRun(), formulasInOneFontFormat()],
  resolve: { alias: { "~": join(root, "src") } },
  cacheDir: join(root, "../.cache/vite"),
  build: {
    outDir: "out",
    emptyOutDir: true,
    target: "chrome120",
    license: { fileName: "licences.md" },
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { output: { codeSplitting: { groups: [everyPage, mostPages, pagesWithFormulas] } } },
  },
  server: { host: development.hostname, port: Number(development.port), strictPort: true },
});

/** The main process names the API in the pages that it serves, but the development server serves its own. */
function apiOfThisRun(): Plugin {
  const { apiOrigin } = runSettings(dirname(root), process.env);
  return { name: "api-of-this-run", apply: "serve", transformIndexHtml: (page) => nameApi(page, apiOrigin) };
}

/** The typesetter's style sheet names each face in three formats; the application's browser reads the first. */
function formulasInOneFontFormat(): Plugin {
  return {
    name: "formulas-in-one-font-format",
    enforce: "pre",
    transform: {
      filter: { id: /katex\.min\.css$/ },
      handler: (css) => css.replace(/,url\([^)]+\.(woff|ttf)\) format\("\w+"\)/g, ""),
    },
  };
}
