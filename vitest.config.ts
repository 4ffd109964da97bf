import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";

const pages = fileURLToPath(new URL("renderer/src", import.meta.url));

export default defineConfig({
  cacheDir: ".cache/vitest",
  test: {
    projects: [
      {
        test: {
          name: "main",
          environment: "node",
          include: ["*.test.ts", "{main,common,local-api,scripts}/**/*.test.ts"],
        },
      },
      {
        plugins: [react()],
        resolve: { alias: { "~": pages } },
        test: {
          name: "renderer",
          environment: "jsdom",
          include: ["renderer/src/**/*.test.{ts,tsx}"],
          setupFiles: ["renderer/src/test-setup.ts"],
        },
      },
    ],
  },
});
