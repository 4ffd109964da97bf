import { copyFileSync, mkdirSync, readdirSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig, type Plugin } from "vite";
import { DEVELOPMENT_SERVER } from "../common/settings.ts";
import { nameApi } from "../main/services/app-pages.ts";
import { runSettings } from "../main/services/run-settings.ts";

const root = dirname(fileURLToPath(import.meta.url));
const development = new URL(DEVELOPMENT_SERVER);

export default defineConfig({
  root,
  base: "/",
  plugins: [tailwindcss(), react(), onePageForEachRoute(), apiOfThisRun(), formulasInOneFontFormat()],
  resolve: { alias: { "~": join(root, "src") } },
  cacheDir: join(root, "../.cache/vite"),
  build: { outDir: "out", emptyOutDir: true, target: "chrome120", chunkSizeWarningLimit: 2000 },
  server: { host: development.hostname, port: Number(development.port), strictPort: true },
});

/** The window asks for a document at each route's own address, so each gets a copy of the one page. */
function onePageForEachRoute(): Plugin {
  return {
    name: "one-page-for-each-route",
    apply: "build",
    closeBundle() {
      const out = join(root, "out");
      const pages = readdirSync(join(root, "src/app"), { recursive: true, encoding: "utf8" })
        .filter((file) => file.endsWith("page.tsx"))
        .map((file) => dirname(file));
      for (const route of pages) {
        mkdirSync(join(out, route), { recursive: true });
        if (route !== ".") copyFileSync(join(out, "index.html"), join(out, route, "index.html"));
      }
      copyFileSync(join(out, "index.html"), join(out, "404.html"));
    },
  };
}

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
