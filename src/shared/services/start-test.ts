import { messageOf } from "#common/failure.ts";
import {
  decideUnfinishedTest,
  finishFirst,
  LOSES_ANSWERS,
  unfinishedQuestion,
} from "~/lib/practice/setup/unfinished-test.ts";
import { saveActiveTestSession, type TestSession } from "~/lib/practice/test-session.ts";
import { tellThrough } from "~/lib/tell.ts";
import { addressOf } from "../../core/address.ts";
import { ask, say } from "../components/ui/message-box.ts";

/**
 * Saves the session as the test in progress and opens it. If another test is unfinished, asks the student first.
 * Returns true if the new test has started. Builders that found no questions pass null.
 */
export async function startTest(session: TestSession | null) {
  const choice = session ? await decideUnfinishedTest() : "neither";
  await messageClosed;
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

/**
 * Resolves when the student has closed the last message. Messages are dialogs here, because a toast would disappear
 * when the test opens.
 */
let messageClosed: Promise<unknown> | undefined;
tellThrough((_tone, message) => {
  messageClosed = say(message);
});

unfinishedQuestion.subscribe(({ asked }) => {
  if (!asked) return;
  const choices = { replace: "Start the new one", resume: "Resume" };
  void ask(`${finishFirst(asked)} ${LOSES_ANSWERS}`, choices).then((choice) =>
    asked.choose(choice ?? "neither"),
  );
});
