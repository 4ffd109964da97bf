import { createStore } from "zustand/vanilla";
import { tell } from "../../tell.ts";
import { handInOverdue } from "../sitting/submission.ts";
import { activeSessionProgress, getActiveTestSession } from "../test-session.ts";

/** "neither" leaves everything as it is. */
type UnfinishedChoice = "resume" | "replace" | "neither";

interface UnfinishedQuestion {
  answered: number;
  total: number;
  choose: (choice: UnfinishedChoice) => void;
}

/** The question itself, on every page. */
export const finishFirst = ({ answered, total }: Pick<UnfinishedQuestion, "answered" | "total">) =>
  `You have answered ${answered} of ${total}. Finish that test first?`;

/** What every page says of an exam whose deadline has passed, and of the way to the test that hands it in. */
export const TIME_IS_UP = { title: "Your exam’s time is up", way: "See your result" };

/** What the student is asked now, on whatever page they start a test. */
export const unfinishedQuestion = createStore<{ asked: UnfinishedQuestion | null }>(() => ({ asked: null }));

/** A new test takes the place of the one in progress; where that would cost answers, the student decides. */
export function whatOfUnfinishedTest(): Promise<UnfinishedChoice> | UnfinishedChoice {
  const progress = activeSessionProgress();
  if (!progress?.answered) return "replace";
  if (handInOverdue(getActiveTestSession(), new Date())) {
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
