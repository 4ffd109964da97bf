import { closeSync, existsSync, fsyncSync, openSync, readFileSync, writeSync } from "node:fs";
import { crc32 } from "node:zlib";

/** Where SQLite keeps the id of a file's application, which it doesn't use itself. */
const PLACE = 68;

/** Stores a database's checksum in the file itself, as two files could come from different moments after a power cut. */
export function writeChecksum(file: string) {
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(checksumOf(readFileSync(file)));
  const descriptor = openSync(file, "r+");
  try {
    writeSync(descriptor, sum, 0, sum.length, PLACE);
    // Otherwise a power cut within the next half minute could lose the checksum only.
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}

/** False if the file is missing, or the disk has lost or damaged a part of it since then. */
export function isAsWritten(file: string) {
  if (!existsSync(file)) return false;
  const content = readFileSync(file);
  return content.length > PLACE + 4 && content.readUInt32BE(PLACE) === checksumOf(content);
}

const checksumOf = (content: Buffer) => crc32(content.subarray(PLACE + 4), crc32(content.subarray(0, PLACE)));
