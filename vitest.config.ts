import "./scripts/node-version.mjs";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";

// Days begin when they do for our students, wherever a test runs.
process.env.TZ = "Africa/Lagos";

/** A small computer that has other work may take several times as long as a fast one. */
const testTimeout = 30_000;
const pages = fileURLToPath(new URL("renderer/src", import.meta.url));

export default defineConfig({
  cacheDir: ".cache/vitest",
  test: {
    silent: "passed-only",
    projects: [
      {
        test: {
          name: "main",
          testTimeout,
          environment: "node",
          include: ["*.test.ts", "{main,common,local-api,scripts}/**/*.test.ts"],
        },
      },
      {
        plugins: [react()],
        resolve: { alias: { "~": pages } },
        test: {
          name: "renderer",
          // A page's model is made once for each worker, not for each file: three times as fast.
          pool: "vmThreads",
          testTimeout,
          environment: "jsdom",
          include: ["{renderer/src,src}/**/*.test.{ts,tsx}", "tests/*.test.ts"],
          setupFiles: ["tests/one-day.ts", "tests/page-setup.ts"],
        },
      },
    ],
  },
});
