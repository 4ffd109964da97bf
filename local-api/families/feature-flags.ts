import { Hono } from "hono";
import type { Backend } from "../backend.ts";

const MASTER_FLAG = "desktop_experience_enabled";
const FLAGS = [
  MASTER_FLAG,
  "page_kit_enabled",
  "learn_v2_enabled",
  "stream_enabled",
  "session_v2_enabled",
  "voice_v2_enabled",
  "learn_hub_v2_enabled",
  "circle_enabled",
  "learning_content_enabled",
  "topic_features_enabled",
  "desktop_syllabus_v2",
];

const isOn = {
  "all-on": () => true,
  "older-screens": (flag: string) => flag !== MASTER_FLAG,
  "all-off": () => false,
};

export const featureFlags = ({ switches }: Backend) =>
  new Hono().get("/content/feature-flags", (context) =>
    context.json({ flags: Object.fromEntries(FLAGS.map((flag) => [flag, isOn[switches.flags](flag)])) }),
  );
