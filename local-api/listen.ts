import { join } from "node:path";
import { serve } from "@hono/node-server";
import { LOCAL_API_PORT } from "#common/settings.ts";
import { openBackend } from "./backend.ts";
import { publishedContent } from "./published-content.ts";
import { localApi } from "./server.ts";

// With its own user-data folder, the application also gets a new server database there.
const folder = process.env.VAZUZEVU_USER_DATA ?? "local-api/data";
const port = Number(process.env.VAZUZEVU_LOCAL_API_PORT ?? LOCAL_API_PORT);
const isTrial = process.argv.includes("--trial");
const backend = openBackend(join(folder, "local-api.db"), publishedContent(), { isTrial });
const server = serve({ fetch: localApi(backend).fetch, hostname: "127.0.0.1", port }, (address) => {
  console.log(`Local API: http://127.0.0.1:${address.port}/api`);
});
server.on("error", () => {
  console.error(`The local API can't use port ${port}: please set VAZUZEVU_LOCAL_API_PORT to a free one.`);
  process.exit(1);
});

// Exits with its parent process. Otherwise the next run would talk to this outdated server.
process.once("disconnect", () => process.exit());
