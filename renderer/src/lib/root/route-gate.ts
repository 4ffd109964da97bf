import { hasName } from "../account/student.ts";
import { type PageRow, pages, pathTo } from "../navigation/pages.ts";
import { isSetupComplete, isSignedIn } from "../session/session.ts";

const PUBLIC_ROUTES = Object.values<PageRow>(pages).flatMap(({ path, isPublic }) => (isPublic ? path : []));

/** Returns the page to which a student is redirected from this path; null if they may open it. */
export function redirectFor(path: string) {
  if (PUBLIC_ROUTES.some((route) => path === route || path.startsWith(`${route}/`))) return null;
  if (isSignedIn())
    return isSetupComplete() ? null : pathTo(hasName() ? "education-stage" : "profile-complete");
  return isSetupComplete() ? pathTo("login") : pathTo("onboarding/carousel");
}
