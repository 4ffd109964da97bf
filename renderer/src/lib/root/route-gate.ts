import { pathTo } from "../pages.ts";
import { isSetupComplete, isSignedIn } from "../session.ts";

/** Shown to everybody, signed in or not, with all that lies below them. */
const PUBLIC_ROUTES = [
  "/login",
  "/register",
  "/onboarding",
  "/role-selection",
  "/auth-method",
  "/education-stage",
  "/exam-track",
  "/phone-otp",
  "/profile-complete",
  "/waitlist",
  "/waitlist-dashboard",
  "/coming-soon-parent",
  "/coming-soon-educator",
  "/help",
];

/** Where a student who opens this path is sent instead; null when they may see it. */
export function whereInstead(path: string) {
  if (PUBLIC_ROUTES.some((route) => path === route || path.startsWith(`${route}/`))) return null;
  if (isSignedIn()) return isSetupComplete() ? null : pathTo("education-stage");
  return isSetupComplete() ? pathTo("login") : pathTo("onboarding/carousel");
}
