import { createStore } from "zustand/vanilla";
import { tell } from "../../tell.ts";
import { submitOverdueTest } from "../sitting/submission.ts";
import { activeSessionProgress, getActiveTestSession } from "../test-session.ts";

/** "neither" closes the question and changes nothing. */
type UnfinishedChoice = "resume" | "replace" | "neither";

interface UnfinishedQuestion {
  answered: number;
  total: number;
  choose: (choice: UnfinishedChoice) => void;
}

/** The text of the question, the same on every page. */
export const finishFirst = ({ answered, total }: Pick<UnfinishedQuestion, "answered" | "total">) =>
  `You have answered ${answered} of ${total}. Finish that test first?`;

export const LOSES_ANSWERS = "Starting the new one deletes what you have answered.";

/** Texts for an exam whose deadline has passed. Opening it submits it. */
export const TIME_IS_UP = { title: "Your exam’s time is up", way: "See your result" };

/** The open question, if any, which every page can show. */
export const unfinishedQuestion = createStore<{ asked: UnfinishedQuestion | null }>(() => ({ asked: null }));

/**
 * Decides what happens to the test in progress before a new one starts. Asks the student if answers would be lost.
 */
export function decideUnfinishedTest(): Promise<UnfinishedChoice> | UnfinishedChoice {
  const progress = activeSessionProgress();
  if (!progress?.answered) return "replace";
  if (submitOverdueTest(getActiveTestSession(), new Date())) {
    tell.success("The time of your last exam was up. It has been submitted with all your answers.");
    return "replace";
  }
  return new Promise((settle) => {
    const choose = (choice: UnfinishedChoice) => {
      unfinishedQuestion.setState({ asked: null });
      settle(choice);
    };
    unfinishedQuestion.setState({ asked: { ...progress, choose } });
  });
}
