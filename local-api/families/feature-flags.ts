import { Hono } from "hono";
import { CONTENT_FLAGS, MASTER_FLAG, SURFACED_FLAGS } from "../../common/feature-flags.ts";
import type { Backend } from "../backend.ts";

const FLAGS: string[] = [MASTER_FLAG, ...SURFACED_FLAGS, ...CONTENT_FLAGS];

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches }: Backend) =>
  new Hono().get("/content/feature-flags", (context) =>
    context.json({ flags: Object.fromEntries(FLAGS.map((flag) => [flag, isOn[switches.flags](flag)])) }),
  );
