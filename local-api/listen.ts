import { join } from "node:path";
import { serve } from "@hono/node-server";
import { LOCAL_API_PORT } from "#common/settings.ts";
import { openBackend } from "./backend.ts";
import { localApi } from "./server.ts";

// Whoever gives the application a folder of its own wants a server that begins anew with it.
const folder = process.env.VAZUZEVU_USER_DATA ?? "local-api/data";
const port = Number(process.env.VAZUZEVU_LOCAL_API_PORT ?? LOCAL_API_PORT);
const api = localApi(openBackend(join(folder, "local-api.db")));
const server = serve({ fetch: api.fetch, hostname: "127.0.0.1", port }, (address) => {
  console.log(`Local API: http://127.0.0.1:${address.port}/api`);
});
server.on("error", () => {
  console.error(`The local API can't use port ${port}: please set VAZUZEVU_LOCAL_API_PORT to a free one.`);
  process.exit(1);
});

// Left behind by whoever started it, it would answer the next run with what is by then old.
process.once("disconnect", () => process.exit());
