import "../scripts/node-version.mjs";

// A dynamic import, because an older Node.js would fail to load SQLite before the version check runs.
await import("./listen.ts");
