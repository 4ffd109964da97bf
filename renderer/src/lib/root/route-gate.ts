import { type PageRow, pages, pathTo } from "../navigation/pages.ts";
import { isSetupComplete, isSignedIn } from "../session/session.ts";

const PUBLIC_ROUTES = Object.values<PageRow>(pages).flatMap(({ path, isPublic }) => (isPublic ? path : []));

/** Where a student who opens this path is sent instead; null when they may see it. */
export function redirectFor(path: string) {
  if (PUBLIC_ROUTES.some((route) => path === route || path.startsWith(`${route}/`))) return null;
  if (isSignedIn()) return isSetupComplete() ? null : pathTo("education-stage");
  return isSetupComplete() ? pathTo("login") : pathTo("onboarding/carousel");
}
