import { Hono } from "hono";
import { FLAGS, MASTER_FLAG } from "#common/feature-flags.ts";
import type { Backend } from "../backend.ts";

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches }: Backend) =>
  new Hono().get("/content/feature-flags", (context) => {
    const { flags, off } = switches;
    return context.json({
      flags: Object.fromEntries(FLAGS.map((flag) => [flag, isOn[flags](flag) && !off.includes(flag)])),
    });
  });
