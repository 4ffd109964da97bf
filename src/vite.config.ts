import { existsSync, rmSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { defineConfig, type Plugin } from "vite";
import { writeDocuments } from "./build/documents.ts";
import { writeStyles } from "./build/styles.ts";
import { type PageRow, pages } from "./core/pages.ts";

const root = dirname(fileURLToPath(import.meta.url));
const written = Object.values<PageRow>(pages).filter(({ path }) => existsSync(join(root, `${path}.ts`)));
const scripts = [...written.map(({ path }) => path), "shared/components/layout/Sidebar"];

/** Compiles the pages in place: each script and document lies beside its source. */
export default defineConfig({
  root: dirname(root),
  base: "./",
  publicDir: false,
  plugins: [documentsAndStyles()],
  resolve: { alias: { "~": join(root, "../renderer/src") } },
  cacheDir: join(root, "../.cache/vite-legacy"),
  build: {
    outDir: root,
    emptyOutDir: false,
    target: "chrome120",
    modulePreload: false,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      input: Object.fromEntries(scripts.map((path) => [path, join(root, `${path}.ts`)])),
      output: {
        entryFileNames: "[name].js",
        chunkFileNames: "chunks/[name]-[hash].js",
        // Each file is a question to the main process, so what pages share comes in one; large modules stay apart.
        codeSplitting: { groups: [{ name: "shared", minShareCount: 3, maxModuleSize: 30_000 }] },
      },
    },
  },
});

function documentsAndStyles(): Plugin {
  return {
    name: "documents-and-styles",
    buildStart: () => rmSync(join(root, "chunks"), { recursive: true, force: true }),
    async writeBundle() {
      writeDocuments(root, written);
      await writeStyles(root);
    },
  };
}
