import { toast } from "sonner";
import { pathTo } from "../../pages.ts";
import { useNavigate } from "../../use-navigate.ts";
import { saveActiveTestSession, type TestSession } from "../test-session.ts";

/** Makes a session the test in progress and opens it. A builder that found nothing to ask gives null. */
export function useStartTest() {
  const navigate = useNavigate();
  return (session: TestSession | null) => {
    if (!session) return;
    try {
      saveActiveTestSession(session);
    } catch (refusal) {
      toast.error((refusal as Error).message);
      throw refusal;
    }
    navigate(pathTo("test-taking"));
  };
}
