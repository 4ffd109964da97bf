import { createHash } from "node:crypto";

/** Must not change: all ids are derived from it, and students' progress refers to them. */
const NAMESPACE = "5b0c2a0e-6a0f-4c1e-9f57-3d1d6f0a7c41";

/** Returns a name-based UUID, which is the same in every build. */
export function idOf(...name: string[]) {
  const digest = createHash("sha1")
    .update(Buffer.from(NAMESPACE.replaceAll("-", ""), "hex"))
    .update(name.join("/"))
    .digest();
  digest[6] = ((digest[6] ?? 0) & 0x0f) | 0x50;
  digest[8] = ((digest[8] ?? 0) & 0x3f) | 0x80;
  return digest.toString("hex", 0, 16).replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}
