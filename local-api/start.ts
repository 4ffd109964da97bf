import { serve } from "@hono/node-server";
import { LOCAL_API_PORT } from "../common/settings.ts";
import { localApi } from "./server.ts";

const port = Number(process.env.VAZUZEVU_LOCAL_API_PORT ?? LOCAL_API_PORT);
const server = serve({ fetch: localApi().fetch, hostname: "127.0.0.1", port }, (address) => {
  console.log(`Local API: http://127.0.0.1:${address.port}/api`);
});
process.on("SIGTERM", () => server.close());
