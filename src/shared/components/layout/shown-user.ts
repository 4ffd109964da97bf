import { stored } from "~/lib/stored.ts";

/** Who the rail says is studying. */
export function shownUser() {
  const user = (stored.user.read() ?? {}) as Record<string, unknown>;
  const stats = stored.userStats.read() as Record<string, unknown>;
  return {
    name: textOf(user.name) || textOf(stats.name) || "Student",
    email: textOf(user.email),
    picture: textOf(user.profilePicture) || textOf(user.photo),
  };
}

const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");
