import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { tell } from "../../tell.ts";
import { saveActiveTestSession, type TestSession } from "../test-session.ts";
import { decideUnfinishedTest } from "./unfinished-test.ts";

/**
 * Returns a function that starts a test and opens it. It returns false if there is nothing to ask (`session` is
 * null), or if the student prefers to finish the previous test first.
 */
export function useStartTest() {
  const navigate = useNavigate();
  return async (session: TestSession | null) => {
    const choice = session ? await decideUnfinishedTest() : "neither";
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
