/** Without this flag none of the next ones counts. */
export const MASTER_FLAG = "desktop_experience_enabled";

/** The flags that switch whole screens. */
export const SURFACED_FLAGS = [
  "page_kit_enabled",
  "learn_v2_enabled",
  "stream_enabled",
  "session_v2_enabled",
  "voice_v2_enabled",
  "learn_hub_v2_enabled",
  "circle_enabled",
] as const;

/** The flags that switch what screens are filled with, under the master flag or not. */
const CONTENT_FLAGS = ["learning_content_enabled", "topic_features_enabled", "desktop_syllabus_v2"] as const;

export const FLAGS = [MASTER_FLAG, ...SURFACED_FLAGS, ...CONTENT_FLAGS] as const;

/** Syllabus topics stay away from every screen until the server has switched both flags on. */
export const topicFeaturesOn = (flags: Record<string, unknown> | null) =>
  flags?.topic_features_enabled === true && flags.desktop_syllabus_v2 === true;
