import { readSync } from "node:fs";

export interface Stretch {
  from: number;
  to: number;
}

/** The position of a member's value in the file and, for a list, of its items. */
export interface Member extends Stretch {
  items: Stretch[];
}

/**
 * Finds the members of the JSON object in a file without loading it: a package can be larger than an old laptop's free
 * memory, so its chunks are read one by one.
 */
export function layoutOf(file: number) {
  const members = new Map<string, Member>();
  let depth = 0;
  let name = "";
  let from = 0;
  let itemFrom = 0;
  let items: Stretch[] = [];

  for (const [mark, at] of punctuationOf(file)) {
    const closes = mark === "}" || mark === "]";
    if (depth === 2 && (closes || mark === ",")) {
      if (at > itemFrom) items.push({ from: itemFrom, to: at });
      itemFrom = at + 1;
    } else if (depth === 1 && mark === ":") {
      name = String(readJson(file, { from, to: at }));
      from = at + 1;
      items = [];
    } else if (depth === 1 && (closes || mark === ",")) {
      members.set(name, { from, to: at, items });
      from = at + 1;
    }

    if (closes) depth--;
    if (mark === "{" || mark === "[") {
      depth++;
      if (depth === 1) from = at + 1;
      if (depth === 2) itemFrom = at + 1;
    }
  }
  return members;
}

export function readJson(file: number, { from, to }: Stretch): unknown {
  const bytes = Buffer.allocUnsafe(to - from);
  readSync(file, bytes, 0, bytes.length, from);
  return JSON.parse(bytes.toString());
}

/** Yields the structural characters, without those inside strings. */
function* punctuationOf(file: number): Generator<[mark: string, at: number]> {
  const piece = Buffer.allocUnsafe(1 << 20);
  let isInText = false;
  let isEscaped = false;
  for (let start = 0, length = 0; ; start += length) {
    length = readSync(file, piece, 0, piece.length, start);
    if (length === 0) return;
    for (let place = 0; place < length; place++) {
      const byte = piece[place] as number;
      if (!IS_MARK[byte] && !isEscaped) continue;
      const mark = String.fromCharCode(byte);
      if (isEscaped) isEscaped = false;
      else if (mark === "\\") isEscaped = isInText;
      else if (mark === '"') isInText = !isInText;
      else if (!isInText) yield [mark, start + place];
    }
  }
}

/** Structural characters by byte. In UTF-8 no other character contains one of these bytes. */
const IS_MARK = Uint8Array.from({ length: 256 }, (_, byte) =>
  Number('{}[]:,"\\'.includes(String.fromCharCode(byte))),
);
