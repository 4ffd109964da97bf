import { appendFileSync, mkdirSync, renameSync, statSync } from "node:fs";
import { join } from "node:path";
import type { Log, LogLevel } from "./application.ts";

export const MAX_BYTES = 5 * 1024 * 1024;

const LOG_LEVELS: readonly unknown[] = ["debug", "info", "log", "warn", "error"] satisfies LogLevel[];

export interface LogFile extends Log {
  /** Starts writing to the user-data folder; earlier lines are only in the console. */
  init(userData: string): void;
  fromRenderer(level: unknown, values: unknown): void;
}

/** Writes one JSON record a line, from both processes. Never throws: a line that can't be written is lost. */
export function createLog(mirror: Log = console, now = () => new Date()): LogFile {
  let file: string | null = null;

  function write(level: LogLevel, source: "main" | "renderer", values: unknown[]) {
    mirror[level](`[${source}]`, ...values);
    if (!file) return;
    const record = { t: now().toISOString(), level, source, msg: values.map(textForm).join(" ") };
    try {
      appendFileSync(file, `${JSON.stringify(record)}\n`);
    } catch {}
  }
  const writer =
    (level: LogLevel) =>
    (...values: unknown[]) =>
      write(level, "main", values);

  return {
    init(userData) {
      const folder = join(userData, "logs");
      file = join(folder, "main.log");
      try {
        mkdirSync(folder, { recursive: true });
        if (statSync(file).size > MAX_BYTES) renameSync(file, `${file}.1`);
      } catch {}
    },
    fromRenderer(level, values) {
      const known = LOG_LEVELS.includes(level) ? (level as LogLevel) : "info";
      write(known, "renderer", Array.isArray(values) ? values : [values]);
    },
    debug: writer("debug"),
    info: writer("info"),
    log: writer("log"),
    warn: writer("warn"),
    error: writer("error"),
  };
}

const textForm = (value: unknown) => (value === undefined ? "" : String(value));
