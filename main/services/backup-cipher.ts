import { createCipheriv, createDecipheriv, randomBytes, scrypt } from "node:crypto";
import { promisify } from "node:util";

/** A backup file, all in lower-case hexadecimal. Files of every earlier version open, so none of this may change. */
export interface BackupEnvelope {
  salt: string;
  /** 16 bytes, where others take 12. */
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

/** Fails for a wrong password as for a damaged file: the two cannot be told apart. */
export async function decrypt({ salt, iv, data, authTag }: BackupEnvelope, password: string) {
  const key = await deriveKey(password, Buffer.from(salt, "hex"));
  const decipher = createDecipheriv("aes-256-gcm", key, Buffer.from(iv, "hex"), { authTagLength: 16 });
  decipher.setAuthTag(Buffer.from(authTag, "hex"));
  return Buffer.concat([decipher.update(data, "hex"), decipher.final()]).toString();
}
