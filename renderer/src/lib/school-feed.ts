import apiClient from "./api/client.ts";
import { ENDPOINTS } from "./api/config.ts";
import { stored } from "./stored.ts";

/** What a student's school shares with them, as the server sends it. */
export interface SchoolFeed {
  /** The student belongs to a school that uses Vazuzevu. */
  member: boolean;
  school: { name: string } | null;
  class: { name: string } | null;
  announcements: unknown[];
  assignments: unknown[];
  materials: unknown[];
  exams: unknown[];
  syncedAt: unknown;
}

const NO_SCHOOL: SchoolFeed = {
  member: false,
  school: null,
  class: null,
  announcements: [],
  assignments: [],
  materials: [],
  exams: [],
  syncedAt: null,
};

export const cachedSchoolFeed = (): SchoolFeed => ({ ...NO_SCHOOL, ...stored.schoolFeed.read() });

/** Fails when the server can't be reached or refuses; the cached feed then stays as it was. */
export async function syncSchoolFeed(): Promise<SchoolFeed> {
  const { data } = await apiClient.get<Partial<SchoolFeed>>(ENDPOINTS.SCHOOL_FEED, {
    skipAuthRedirect: true,
  });
  const feed = { ...NO_SCHOOL, ...data };
  stored.schoolFeed.keep(feed);
  return feed;
}
