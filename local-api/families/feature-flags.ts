import { featureFlags as rows } from "#common/api/feature-flags.ts";
import { FLAGS, MASTER_FLAG } from "#common/feature-flags.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches }: Backend) =>
  answering(rows, {
    all() {
      const { flags, off } = switches;
      return {
        flags: Object.fromEntries(FLAGS.map((flag) => [flag, isOn[flags](flag) && !off.includes(flag)])),
      };
    },
  });
