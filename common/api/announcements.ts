import * as z from "zod/mini";
import { get, list, maybe } from "./endpoint.ts";

const announcement = z.object({
  type: maybe(z.string()),
  subjectSlug: maybe(z.string()),
  title: z.string(),
  description: maybe(z.string(), ""),
  emoji: maybe(z.string()),
  linkUrl: maybe(z.string()),
  linkLabel: maybe(z.string()),
});

export type Announcement = z.output<typeof announcement>;

/** What is new in the product. */
export const announcements = {
  all: get("/content/announcements", {
    quiet: true,
    response: z.object({ announcements: list(announcement) }),
  }),
};
