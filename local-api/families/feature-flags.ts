import { featureFlags as endpoints } from "#common/api/feature-flags.ts";
import { FLAGS, MASTER_FLAG } from "#common/feature-flags.ts";
import { TRIAL_FLAG } from "#common/trial.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches, isTrial }: Backend) =>
  routesFor(endpoints, {
    all() {
      const { flags, off } = switches;
      const shown = Object.fromEntries(FLAGS.map((flag) => [flag, isOn[flags](flag) && !off.includes(flag)]));
      return { flags: isTrial ? { ...shown, [TRIAL_FLAG]: true } : shown };
    },
  });
