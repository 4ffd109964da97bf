/** Returns an MPEG-4 audio file with uncompressed mono samples. The sounds are too short to need an encoder. */
export function m4a(samples: Int16Array, sampleRate: number) {
  const sound = Buffer.from(samples.buffer, samples.byteOffset, samples.byteLength);
  const kind = box("ftyp", "M4A ", u32(0), "M4A ", "isom", "qt  ");
  const dataAt = (index: Buffer) => kind.length + index.length + 8;
  const index = movie(samples.length, sampleRate, 0);
  return Buffer.concat([kind, movie(samples.length, sampleRate, dataAt(index)), box("mdat", sound)]);
}

function movie(length: number, rate: number, dataAt: number) {
  const times = [u32(0), u32(0), u32(rate), u32(length)];
  const matrix = [0x10000, 0, 0, 0, 0x10000, 0, 0, 0, 0x40000000].map(u32);
  const format = box(
    "sowt", // 16-bit samples, the low byte first
    Buffer.alloc(6),
    u16(1),
    Buffer.alloc(8),
    u16(1),
    u16(16),
    u32(0),
    u16(rate),
    u16(0),
  );
  const samples = box(
    "stbl",
    box("stsd", u32(0), u32(1), format),
    box("stts", u32(0), u32(1), u32(length), u32(1)),
    box("stsc", u32(0), u32(1), u32(1), u32(length), u32(1)),
    box("stsz", u32(0), u32(2), u32(length)),
    box("stco", u32(0), u32(1), u32(dataAt)),
  );
  const place = box("dinf", box("dref", u32(0), u32(1), box("url ", u32(1))));
  const media = box(
    "mdia",
    box("mdhd", u32(0), ...times, u16(0x55c4), u16(0)),
    box("hdlr", u32(0), u32(0), "soun", Buffer.alloc(12), "\0"),
    box("minf", box("smhd", u32(0), u32(0)), place, samples),
  );
  const track = box(
    "tkhd",
    u32(3),
    u32(0),
    u32(0),
    u32(1),
    u32(0),
    u32(length),
    Buffer.alloc(12),
    u16(0x100),
    u16(0),
    ...matrix,
    Buffer.alloc(8),
  );
  return box(
    "moov",
    box(
      "mvhd",
      u32(0),
      ...times,
      u32(0x10000),
      u16(0x100),
      Buffer.alloc(10),
      ...matrix,
      Buffer.alloc(24),
      u32(2),
    ),
    box("trak", track, media),
  );
}

function box(type: string, ...parts: (Buffer | string)[]) {
  const content = Buffer.concat(
    parts.map((part) => (typeof part === "string" ? Buffer.from(part, "latin1") : part)),
  );
  return Buffer.concat([u32(content.length + 8), Buffer.from(type, "latin1"), content]);
}

function u32(value: number) {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}

function u16(value: number) {
  const bytes = Buffer.alloc(2);
  bytes.writeUInt16BE(value);
  return bytes;
}
