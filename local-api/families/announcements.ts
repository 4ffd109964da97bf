import { type Announcement, announcements as rows } from "#common/api/announcements.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import { worldFile } from "../world.ts";

export const announcements = (_: Backend) =>
  answering(rows, { all: () => ({ announcements: worldFile<Announcement[]>("announcements") }) });
