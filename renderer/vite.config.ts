import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin, type Rolldown } from "vite";
import { DEVELOPMENT_SERVER, MIN_CHROMIUM } from "#common/settings.ts";
import { nameApi } from "../main/services/app-pages.ts";
import { runSettings } from "../main/services/run-settings.ts";
import { exportPages } from "./export-pages.ts";

const root = dirname(fileURLToPath(import.meta.url));
const development = new URL(DEVELOPMENT_SERVER);

/** Shared code in one file, as each file is a request to the main process. */
const everyPage = { name: "start", tags: ["$initial" as const], priority: 2 };
const mostPages = {
  name: (module: string, graph: Rolldown.ChunkingContext) => (setsFormulas(module, graph) ? null : "shared"),
  debugName: "shared",
  minShareCount: 3,
  priority: 1,
};
/** The typesetter is larger than all other shared code, and half of the pages have no formulas. */
const pagesWithFormulas = { name: "formulas", minShareCount: 3 };

/** True if this module imports the typesetter, directly or not. */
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
  define: { BUILT_AT: Date.now() },
  cacheDir: join(root, "../.cache/vite"),
  build: {
    outDir: "out",
    emptyOutDir: true,
    target: `chrome${MIN_CHROMIUM}`,
    license: { fileName: "licences.md" },
    chunkSizeWarningLimit: 2000,
    rolldownOptions: { output: { codeSplitting: { groups: [everyPage, mostPages, pagesWithFormulas] } } },
  },
  server: { host: development.hostname, port: Number(development.port), strictPort: true },
});

/** Inserts the API's address into pages of the development server; otherwise the main process does. */
function apiOfThisRun(): Plugin {
  const { apiOrigin } = runSettings(dirname(root), process.env);
  return { name: "api-of-this-run", apply: "serve", transformIndexHtml: (page) => nameApi(page, apiOrigin) };
}

/** Keeps only one of the typesetter's three font formats. */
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
