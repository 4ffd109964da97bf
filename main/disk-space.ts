import { statfsSync } from "node:fs";

const MB = 2 ** 20;

/** Thrown before something is written for which the disk has too little room. */
export class NoRoom extends Error {
  readonly missingMB: number;

  constructor(missingMB: number) {
    super(`The disk is too full: ${missingMB} MB more are needed.`);
    this.missingMB = missingMB;
  }
}

/** Throws `NoRoom` if the folder's disk has less room. */
export function requireRoom(folder: string, bytes: number) {
  const missing = bytes - freeBytes(folder);
  if (missing > 0) throw new NoRoom(Math.ceil(missing / MB));
}

export function freeBytes(folder: string) {
  try {
    const { bavail, bsize } = statfsSync(folder);
    return bavail * bsize;
  } catch {
    // The folder doesn't exist yet, or the system can't tell.
    return Number.POSITIVE_INFINITY;
  }
}
