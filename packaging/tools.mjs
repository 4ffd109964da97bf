import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";

/** Tools for packing, each with its Debian package. */
const TOOLS = {
  linux: {
    gcc: "gcc",
    strip: "binutils",
    zstd: "zstd",
    "/usr/include/zstd.h": "libzstd-dev",
  },
  windows: {
    makensis: "nsis",
    "x86_64-w64-mingw32-gcc": "gcc-mingw-w64-x86-64",
  },
};

/** Returns the Debian packages that are missing for packing these systems. */
export const missingTools = (systems = Object.keys(TOOLS)) =>
  systems
    .flatMap((system) => Object.entries(TOOLS[system]))
    .filter(([tool]) => !isThere(tool))
    .map(([, bringer]) => bringer);

function isThere(tool) {
  return ["", ...(process.env.PATH ?? "").split(delimiter)].some((folder) => existsSync(join(folder, tool)));
}
