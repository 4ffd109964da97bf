import { featureFlags as endpoints } from "#common/api/feature-flags.ts";
import { FLAGS, MASTER_FLAG } from "#common/feature-flags.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches }: Backend) =>
  routesFor(endpoints, {
    all() {
      const { flags, off } = switches;
      return {
        flags: Object.fromEntries(FLAGS.map((flag) => [flag, isOn[flags](flag) && !off.includes(flag)])),
      };
    },
  });
