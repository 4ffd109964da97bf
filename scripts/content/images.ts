import { createHash } from "node:crypto";
import { extname } from "node:path";

/** An image is known by its bytes, so that a copy kept on a computer is right for ever. */
export const imageName = (file: string, bytes: Uint8Array) =>
  createHash("sha256").update(bytes).digest("hex") + extname(file);
