/** The flags below only count if this one is on. */
export const MASTER_FLAG = "desktop_experience_enabled";

/** Flags of whole screens. */
export const SURFACED_FLAGS = [
  "page_kit_enabled",
  "learn_v2_enabled",
  "stream_enabled",
  "session_v2_enabled",
  "voice_v2_enabled",
  "learn_hub_v2_enabled",
  "circle_enabled",
] as const;

/** Flags of content, which don't depend on the master flag. */
const CONTENT_FLAGS = ["learning_content_enabled", "topic_features_enabled", "desktop_syllabus_v2"] as const;

export const FLAGS = [MASTER_FLAG, ...SURFACED_FLAGS, ...CONTENT_FLAGS] as const;

/** Syllabus topics are hidden until both flags are on. */
export const topicFeaturesOn = (flags: Record<string, unknown> | null) =>
  flags?.topic_features_enabled === true && flags.desktop_syllabus_v2 === true;
