import { createCipheriv, randomBytes } from "node:crypto";
import { gzipSync } from "node:zlib";
import type { FirstEnvelope, SealedBlob, SecondEnvelope, ThirdEnvelope } from "#common/package-format.ts";
import type { PackagePayload } from "#common/records.ts";

/*
 * Seals subjects' content as the product's server does, for the local API and for tests. The key is
 * 64 hexadecimal digits; the result is the text of the package file.
 */

export const newPackageKey = () => randomBytes(32).toString("hex");

export function sealFirst(payload: PackagePayload, key: string) {
  const envelope: FirstEnvelope = seal(Buffer.from(JSON.stringify(payload)), key, "hex");
  return JSON.stringify(envelope);
}

export function sealSecond(payload: PackagePayload, key: string) {
  const envelope: SecondEnvelope = { v: 2, ...seal(gzipSync(JSON.stringify(payload)), key, "base64") };
  return JSON.stringify(envelope);
}

/** Each chunk holds whole rows. A list that is named but in no chunk says that the subject has none of these. */
export function sealThird(
  chunks: PackagePayload[],
  key: string,
  keys: string[] = [...new Set(chunks.flatMap((chunk) => Object.keys(chunk)))],
) {
  const envelope: ThirdEnvelope = {
    v: 3,
    keys,
    chunks: chunks.map((chunk) => seal(gzipSync(JSON.stringify(chunk)), key, "base64")),
  };
  return JSON.stringify(envelope);
}

function seal(content: Buffer, key: string, encoding: "hex" | "base64"): SealedBlob {
  const iv = randomBytes(12);
  const cipher = createCipheriv("aes-256-gcm", Buffer.from(key, "hex"), iv);
  const data = Buffer.concat([cipher.update(content), cipher.final()]);
  return {
    iv: iv.toString("hex"),
    data: data.toString(encoding),
    authTag: cipher.getAuthTag().toString("hex"),
  };
}
