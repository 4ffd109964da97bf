import { createStore } from "zustand/vanilla";
import { feedback } from "~/lib/feedback.ts";
import { type PagePath, pathTo } from "~/lib/navigation/pages.ts";
import { examTime } from "../exam-time.ts";
import type { TestResult } from "../results.ts";
import { isAnswerCorrect, type StoredQuestion } from "../stored-question.ts";
import { saveSessionRun, type TestProgress } from "../test-session.ts";
import {
  after,
  currentQuestion,
  isSitting,
  type Phase,
  type PhaseEvent,
  placeBeside,
  placeOfFirstUnanswered,
  placeOfNextFlagged,
  runOf,
  type Sitting,
  withFlagToggled,
  withOptionChosen,
} from "./sitting.ts";
import { keepResult, resultOf } from "./submission.ts";
import { beginCopy, noteProgress } from "./test-copy.ts";

export interface PlayerState {
  sitting: Sitting;
  phase: Phase;
  /** True if the last save failed, so that the newest answers exist only in memory. */
  isUnsaved: boolean;
  /** Message about the last failed submission. */
  submissionError: string | null;
}

export type Player = ReturnType<typeof createPlayer>;

const NO_ROOM =
  "Your result could not be saved: the storage Vazuzevu uses here is full. Your answers are kept. Free some space and submit again.";

/** Replaces parts of the player's behaviour, for the legacy pages. */
interface PlayerOptions {
  keep?: (result: TestResult) => boolean;
  sound?: typeof feedback;
  /** Called when the time is up; by default, the test is submitted. */
  onTimeUp?: () => void;
}

/** Creates the store of one test in progress, with everything that the student can do. `open` opens another page. */
export function createPlayer(
  loaded: Sitting,
  open: (page: PagePath) => void,
  { keep = keepResult, sound = feedback, onTimeUp }: PlayerOptions = {},
) {
  const isUnstarted = loaded.session.cbt === "jamb" && loaded.endsAt === null;
  const { setState, ...store } = createStore<PlayerState>(() => ({
    sitting: loaded,
    phase: isUnstarted ? "instructions" : "running",
    isUnsaved: false,
    submissionError: null,
  }));
  const { getState } = store;
  // False after a failed submission: the student then decides when to try again.
  let submitsAtZero = true;

  // Save at once, so that a reload doesn't deal other questions.
  saveSessionRun(runOf(loaded), loaded.position);
  void beginCopy(loaded);

  const raise = (event: PhaseEvent) => setState(({ phase }) => ({ phase: after(phase, event) }));

  function change(sitting: Sitting) {
    if (sitting === getState().sitting) return false;
    setState({ sitting });
    void noteProgress(sitting);
    return true;
  }

  /** Returns false if there is no such question. */
  function goTo(place: TestProgress | null) {
    if (place) change({ ...getState().sitting, position: place });
    return place !== null;
  }

  function chooseOption(option: number) {
    if (!change(withOptionChosen(getState().sitting, option))) return;
    const { sitting } = getState();
    sound("ui.select");
    if (!sitting.session.instantCorrections) return;
    const isRight = isAnswerCorrect(currentQuestion(sitting) as StoredQuestion);
    sound(isRight ? "answer.correct" : "answer.incorrect");
  }

  function autosaveRun() {
    const { sitting, phase } = getState();
    if (phase === "submitting" || phase === "completed") return;
    void noteProgress(sitting);
    setState({ isUnsaved: !saveSessionRun(runOf(sitting), sitting.position) });
  }

  /** Saves the remaining time of an idle test in a short note, as its questions are saved already. */
  function noteTime() {
    const { sitting, isUnsaved } = getState();
    if (isUnsaved) autosaveRun();
    // A test with a fixed deadline has no remaining time to save.
    else if (sitting.endsAt === null) void noteProgress(sitting);
  }

  function submitTest() {
    const { sitting, phase } = getState();
    if (!isSitting(phase)) return;
    setState({ phase: "submitting" });
    const now = new Date();
    void noteProgress(sitting, now.toISOString());
    if (keep(resultOf(sitting, now))) {
      sound("test.complete");
      raise("persisted");
      open(pathTo("review", { result: "last" }));
      return;
    }
    submitsAtZero = false;
    void noteProgress(sitting);
    setState({ submissionError: NO_ROOM });
    raise("persistFailed");
  }

  return {
    ...store,
    chooseOption,
    autosaveRun,
    noteTime,
    submitTest,
    goToQuestion: (subIdx: number, qIdx: number) => goTo({ subIdx, qIdx }),
    moveQuestion: (step: 1 | -1) => goTo(placeBeside(getState().sitting, step)),
    goToNextFlagged: () => goTo(placeOfNextFlagged(getState().sitting)),
    goToFirstUnanswered: () => goTo(placeOfFirstUnanswered(getState().sitting)),
    toggleFlag() {
      if (change(withFlagToggled(getState().sitting))) sound("ui.toggle");
    },
    requestSubmit: () => raise("requestSubmit"),
    keepGoing() {
      setState({ submissionError: null });
      raise("cancel");
    },
    saveAndExit() {
      autosaveRun();
      open(pathTo("tests"));
    },
    /** Fixes the deadline of an exam hall test: from now on, time passes even if the application is closed. */
    startExam() {
      const { sitting } = getState();
      change({ ...sitting, endsAt: examTime().getTime() + sitting.remainingSeconds * 1000 });
      raise("start");
      autosaveRun();
    },
    showTimeLeft(remainingSeconds: number) {
      const { sitting } = getState();
      if (remainingSeconds !== sitting.remainingSeconds) {
        setState({ sitting: { ...sitting, remainingSeconds } });
      }
      if (remainingSeconds === 0 && submitsAtZero) (onTimeUp ?? submitTest)();
    },
  };
}
