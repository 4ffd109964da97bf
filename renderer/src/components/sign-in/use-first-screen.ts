import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { useNavigate } from "~/lib/use-navigate.ts";

/** Leads a student who has just signed in to their first screen. */
export function useFirstScreen() {
  const navigate = useNavigate();
  return async () => {
    const { path } = await routeAfterAuth();
    navigate(path, { replace: true });
  };
}
