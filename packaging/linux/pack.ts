import { createReadStream, createWriteStream } from "node:fs";
import { appendFile, chmod, cp, readdir, stat } from "node:fs/promises";
import { join } from "node:path";
import { pipeline } from "node:stream/promises";
import { hashFile } from "../../main/download-file.ts";
import { run } from "../run.ts";

export const ENDING = ".AppImage";
export const PLATFORM = "linux";

/** Creates the AppImage: the launcher, the compressed application, and a footer with its position. */
export async function pack(application: string, file: string, { isQuick = false } = {}) {
  const [runtime = "", archive = "", packed = ""] = ["runtime", "files.tar", "files.tar.zst"].map((name) =>
    join(application, "..", name),
  );
  await run("gcc", ["-Os", "-s", "-static", "-o", runtime, "packaging/linux/runtime.c", "-lzstd"]);
  await run("strip", [join(application, "node")]);
  // Fixed metadata, so that the same files give the same package.
  const plain = ["--format=ustar", "--owner=0", "--group=0", "--sort=name", "--mtime=@0"];
  await run("tar", [...plain, "-C", application, "-cf", archive, ...(await readdir(application)).sort()]);
  const effort = isQuick ? ["-1"] : ["-19", "--long=27"];
  await run("zstd", [...effort, "-T0", "-q", "-f", archive, "-o", packed]);

  await cp(runtime, file);
  const { size } = await stat(file);
  await pipeline(createReadStream(packed), createWriteStream(file, { flags: "a" }));
  await appendFile(
    file,
    footer(size, await sizeOnDisk(application, archive), await hashFile(packed, "sha256")),
  );
  await chmod(file, 0o755);
}

/** At most this much: each file takes whole blocks of the disk. */
async function sizeOnDisk(application: string, archive: string) {
  const files = await readdir(application, { recursive: true });
  return (await stat(archive)).size + files.length * 4096;
}

/** The footer that `runtime.c` reads. */
function footer(begin: number, unpacked: number, hash: string) {
  const bytes = Buffer.alloc(40);
  bytes.write("VAZUPACK");
  bytes.writeBigUInt64LE(BigInt(begin), 8);
  bytes.writeBigUInt64LE(BigInt(unpacked), 16);
  bytes.write(hash.slice(0, 16), 24);
  return bytes;
}
