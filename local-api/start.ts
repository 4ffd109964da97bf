import "../scripts/node-version.mjs";

// An older Node.js has no SQLite and would stop at the import, before the check above has run.
await import("./listen.ts");
