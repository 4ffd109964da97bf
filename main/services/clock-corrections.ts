import { writeFileSync } from "node:fs";
import { uptime } from "node:os";
import { join } from "node:path";
import { groups } from "../contract.ts";
import { readJsonFile } from "../read-json-file.ts";
import { type Application, serve } from "./application.ts";

const CHECK_EVERY_MS = 10_000;
/** Smaller differences are the clock's normal inaccuracy. */
const LEAST_MS = 1000;

/**
 * Adds up how far the computer's clock has been corrected while the application was open, over all its runs. The uptime
 * also counts sleep, so only a correction changes the difference between the two.
 */
export function registerClockCorrections({ shell, userData }: Pick<Application, "shell" | "userData">) {
  const file = join(userData, "clock-corrections.json");
  let corrected = Number(readJsonFile(file)) || 0;
  let ahead = aheadOfUptime();

  function total() {
    const correction = aheadOfUptime() - ahead;
    if (Math.abs(correction) < LEAST_MS) return corrected;
    ahead += correction;
    corrected += correction;
    try {
      writeFileSync(file, JSON.stringify(corrected), { flush: true });
    } catch {
      // The disk is full. It is only missing if the application also closes during an exam.
    }
    return corrected;
  }
  setInterval(total, CHECK_EVERY_MS).unref();
  serve(shell, groups.clock.corrections, total);
}

const aheadOfUptime = () => Math.round(Date.now() - 1000 * uptime());
