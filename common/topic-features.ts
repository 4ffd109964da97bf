/** Syllabus topics stay away from every screen until the server has switched both flags on. */
export const topicFeaturesOn = (flags: Record<string, unknown> | null) =>
  flags?.topic_features_enabled === true && flags.desktop_syllabus_v2 === true;
