import { useNavigate } from "react-router";
import { routeAfterAuth } from "~/lib/account/auth-flow.ts";

/** Leads a student who has just signed in to their first screen. */
export function useFirstScreen() {
  const navigate = useNavigate();
  return async () => {
    const { path } = await routeAfterAuth();
    navigate(path, { replace: true });
  };
}
