import { createHash } from "node:crypto";
import { extname } from "node:path";

/** An image's name is a hash of its content, so cached copies never expire. */
export const imageName = (file: string, bytes: Uint8Array) =>
  createHash("sha256").update(bytes).digest("hex") + extname(file);
