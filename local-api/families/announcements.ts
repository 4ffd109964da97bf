import { type Announcement, announcements as endpoints } from "#common/api/announcements.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";
import { worldFile } from "../world.ts";

export const announcements = (_: Backend) =>
  routesFor(endpoints, { all: () => ({ announcements: worldFile<Announcement[]>("announcements") }) });
