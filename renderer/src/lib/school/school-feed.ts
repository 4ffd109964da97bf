import * as z from "zod/mini";
import { type SchoolFeed, schoolFeed, schoolLife } from "#common/api/school-life.ts";
import { call } from "../api/call.ts";
import { stored } from "../storage/stored.ts";

export const cachedSchoolFeed = () => z.parse(schoolFeed, stored.schoolFeed.read());

/** False until the school, or the lack of one, was first heard of on this computer. */
export const isSchoolFeedKnown = () => Object.keys(stored.schoolFeed.read()).length > 0;

/** Fails when the server can't be reached or refuses; the cached feed then stays as it was. */
export async function syncSchoolFeed(): Promise<SchoolFeed> {
  const feed = await call(schoolLife.feed);
  stored.schoolFeed.keep(feed);
  return feed;
}
