import { expect, test, vi } from "vitest";
import { keepRunning } from "./last-resort.ts";

test("the application survives the closing of its terminal", () => {
  const handlers = vi.spyOn(process, "on").mockReturnValue(process);
  keepRunning({ debug() {}, info() {}, log() {}, warn() {}, error() {} }, async () => true);
  handlers.mockRestore();
  for (const terminal of [process.stdout, process.stderr]) {
    expect(() => terminal.emit("error", new Error("write EPIPE"))).not.toThrow();
  }
});
