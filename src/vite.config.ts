import { existsSync, rmSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { defineConfig, type Plugin } from "vite";
import { MIN_CHROMIUM } from "#common/settings.ts";
import { writeDocuments } from "./build/documents.ts";
import { writeStyles } from "./build/styles.ts";
import { type PageRow, pages } from "./core/pages.ts";

const root = dirname(fileURLToPath(import.meta.url));
const written = Object.values<PageRow>(pages).filter(({ path }) => existsSync(join(root, `${path}.ts`)));

/** Prefix of the module ids that `scripts` creates. */
const PAGE = "page:";

/** Compiles the pages in place: each script and document is written next to its source. */
export default defineConfig({
  root: dirname(root),
  base: "./",
  publicDir: false,
  plugins: [scripts(), documentsAndStyles()],
  resolve: { alias: { "~": join(root, "../renderer/src") } },
  define: { BUILT_AT: Date.now() },
  cacheDir: join(root, "../.cache/vite-legacy"),
  build: {
    outDir: root,
    emptyOutDir: false,
    target: `chrome${MIN_CHROMIUM}`,
    modulePreload: false,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      input: Object.fromEntries(written.map(({ path }) => [path, PAGE + path])),
      output: {
        entryFileNames: "[name].js",
        chunkFileNames: "chunks/[name]-[hash].js",
        // Each file costs a request to the main process, so shared code is one chunk. Large modules stay separate.
        codeSplitting: { groups: [{ name: "shared", minShareCount: 3, maxModuleSize: 30_000 }] },
      },
    },
  },
});

/** Creates each page's entry module: the start-up code, the sidebar if the page has one, then the page's script. */
function scripts(): Plugin {
  return {
    name: "scripts",
    resolveId: (id) => (id.startsWith(PAGE) ? id : undefined),
    load(id) {
      const page = written.find(({ path }) => id === PAGE + path);
      if (!page) return undefined;
      const parts = ["core/begin", page.rail !== undefined && "shared/components/layout/Sidebar", page.path];
      return parts.map((part) => part && `import ${JSON.stringify(join(root, `${part}.ts`))};`).join("\n");
    },
  };
}

function documentsAndStyles(): Plugin {
  return {
    name: "documents-and-styles",
    buildStart: () => rmSync(join(root, "chunks"), { recursive: true, force: true }),
    async writeBundle(_, bundle) {
      writeDocuments(root, written, (path) => {
        const script = bundle[`${path}.js`];
        return script?.type === "chunk" ? script.imports : [];
      });
      await writeStyles(root);
    },
  };
}
