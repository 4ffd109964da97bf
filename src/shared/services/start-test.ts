import { messageOf } from "#common/failure.ts";
import {
  decideUnfinishedTest,
  finishFirst,
  unfinishedQuestion,
} from "~/lib/practice/setup/unfinished-test.ts";
import { saveActiveTestSession, type TestSession } from "~/lib/practice/test-session.ts";
import { tellThrough } from "~/lib/tell.ts";
import { addressOf } from "../../core/address.ts";
import { ask, say } from "../components/ui/message-box.ts";

/**
 * Makes a session the test in progress and opens it; every page that starts a test does it this way. A builder that
 * found nothing to ask gives null. Answers whether it has started: the student may rather finish the test before.
 */
export async function startTest(session: TestSession | null) {
  const choice = session ? await decideUnfinishedTest() : "neither";
  await isRead;
  if (!session || choice === "neither") return false;
  try {
    if (choice === "replace") saveActiveTestSession(session);
  } catch (refusal) {
    void say(messageOf(refusal));
    return false;
  }
  location.assign(addressOf("testTaking"));
  return choice === "replace";
}

/** Nothing that is said in passing would outlive this page, which makes way for the test. */
let isRead: Promise<unknown> | undefined;
tellThrough((_tone, message) => {
  isRead = say(message);
});

unfinishedQuestion.subscribe(({ asked }) => {
  if (!asked) return;
  const choices = { replace: "Start the new one", resume: "Resume" };
  void ask(finishFirst(asked), choices).then((choice) => asked.choose(choice ?? "neither"));
});
