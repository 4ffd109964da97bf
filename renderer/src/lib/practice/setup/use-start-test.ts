import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { tell } from "../../tell.ts";
import { saveActiveTestSession, type TestSession } from "../test-session.ts";
import { whatOfUnfinishedTest } from "./unfinished-test.ts";

/**
 * Makes a session the test in progress and opens it; every page that starts a test does it this way. Answers
 * whether it has started: the student may rather finish the test before. A builder that found nothing to ask
 * gives null.
 */
export function useStartTest() {
  const navigate = useNavigate();
  return async (session: TestSession | null) => {
    const choice = session ? await whatOfUnfinishedTest() : "neither";
    if (choice === "resume") navigate(pathTo("test-taking"));
    if (!session || choice !== "replace") return false;
    try {
      saveActiveTestSession(session);
    } catch (refusal) {
      tell.error((refusal as Error).message);
      throw refusal;
    }
    navigate(pathTo("test-taking"));
    return true;
  };
}
