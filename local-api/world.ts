import { readFileSync } from "node:fs";
import { parse } from "yaml";
import type { Store } from "./store.ts";

/** Reads a file of `content/world`, such as notifications or the community. */
export const worldFile = <Content>(name: string) =>
  parse(readFileSync(`content/world/${name}.yaml`, "utf8")) as Content;

const TIME = /^([+-]\d+)([mhd])$/;
const UNIT_MS = { m: 60_000, h: 3_600_000, d: 86_400_000 };

/** Like `worldFile`, with times such as "-3h" converted to dates relative to the server's first start. */
export function worldAsOf<Content>(store: Store, name: string) {
  const starts = store.collection<number>("first-start");
  const start = starts.get("world") ?? Date.now();
  starts.put("world", start);
  return JSON.parse(JSON.stringify(worldFile(name)), (_, value) => {
    const [, count, unit] = (typeof value === "string" && TIME.exec(value)) || [];
    if (!unit) return value;
    return new Date(start + Number(count) * UNIT_MS[unit as keyof typeof UNIT_MS]).toISOString();
  }) as Content;
}
