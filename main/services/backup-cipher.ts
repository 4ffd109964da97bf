import { createCipheriv, createDecipheriv, randomBytes, scrypt } from "node:crypto";
import { promisify } from "node:util";

/** The format of a backup file, all in lower-case hexadecimal. It must not change, as old files have to open. */
export interface BackupEnvelope {
  salt: string;
  /** 16 bytes, not the usual 12. */
  iv: string;
  data: string;
  authTag: string;
}

const deriveKey = (password: string, salt: Buffer) =>
  promisify<string, Buffer, number, object, Buffer>(scrypt)(password, salt, 32, { N: 16_384, r: 8, p: 1 });

export async function encrypt(text: string, password: string): Promise<BackupEnvelope> {
  const salt = randomBytes(16);
  const iv = randomBytes(16);
  const cipher = createCipheriv("aes-256-gcm", await deriveKey(password, salt), iv);
  const data = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
  return {
    salt: salt.toString("hex"),
    iv: iv.toString("hex"),
    data: data.toString("hex"),
    authTag: cipher.getAuthTag().toString("hex"),
  };
}

/** Throws for a wrong password or a damaged file; the two can't be distinguished. */
export async function decrypt({ salt, iv, data, authTag }: BackupEnvelope, password: string) {
  const key = await deriveKey(password, Buffer.from(salt, "hex"));
  const decipher = createDecipheriv("aes-256-gcm", key, Buffer.from(iv, "hex"), { authTagLength: 16 });
  decipher.setAuthTag(Buffer.from(authTag, "hex"));
  return Buffer.concat([decipher.update(data, "hex"), decipher.final()]).toString();
}
