import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";

export interface PasswordHash {
  salt: string;
  hash: string;
}

export function hashPassword(password: string, salt = randomBytes(16).toString("base64")): PasswordHash {
  return { salt, hash: scryptSync(password, salt, 32).toString("base64") };
}

export const isPassword = (password: string, { salt, hash }: PasswordHash) =>
  timingSafeEqual(Buffer.from(hashPassword(password, salt).hash), Buffer.from(hash));
