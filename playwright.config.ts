import "./scripts/node-version.mjs";
import { defineConfig } from "@playwright/test";

export default defineConfig({
  testDir: "tests/e2e",
  outputDir: "test-results/end-to-end",
  timeout: 60_000,
  // A busy machine may take longer than the usual five seconds to draw a page.
  expect: { timeout: 15_000 },
  workers: 4,
  fullyParallel: true,
  retries: 0,
  forbidOnly: Boolean(process.env.CI),
});
