import { useCallback } from "react";
import { useNavigate } from "react-router";
import { toast } from "sonner";
import { recordRendererError } from "~/lib/error-log.ts";
import { saveActiveTestSession, type TestSession } from "~/lib/tests/test-session.ts";
import { messageOf } from "../../../../common/failure.ts";

/** The one way into a test: saves the session in the place of any other, then opens the player. */
export function useStartTest() {
  const navigate = useNavigate();
  return useCallback(
    (session: TestSession) => {
      try {
        saveActiveTestSession(session);
      } catch (failure) {
        recordRendererError(failure);
        toast.error(messageOf(failure));
        return;
      }
      navigate("/test-taking");
    },
    [navigate],
  );
}
