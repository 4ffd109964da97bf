import { daysSince } from "#common/calendar-days.ts";
import { type PagePath, pathTo } from "../navigation/pages.ts";
import type { TestResult } from "../practice/results.ts";
import { TIME_IS_UP } from "../practice/setup/unfinished-test.ts";
import { countAnswers, type TestSession } from "../practice/test-session.ts";
import { counted } from "../words/counted.ts";

interface HubStep {
  title: string;
  body: string;
  route: PagePath;
}

interface HubContext {
  activeTest: TestSession | null;
  /** True if the exam in progress has run out of time. */
  isOver: boolean;
  subjects: string[];
  /** Newest first. */
  history: TestResult[];
  now: number;
}

const FRESH_DAYS = 7;

/** Returns the next step that the profile page suggests; the first condition that holds decides. */
export function chooseHubStep(context: HubContext): HubStep {
  const { activeTest, isOver, subjects, now } = context;
  const [newest] = context.history;
  if (isOver) {
    return { title: TIME_IS_UP.title, body: `${TIME_IS_UP.way}.`, route: pathTo("test-taking") };
  }
  if (activeTest?.run) return { ...unfinished(activeTest), route: pathTo("test-taking") };
  if (subjects.length === 0) {
    return {
      title: "Choose your subjects",
      body: "Pick the subjects you are writing to start.",
      route: pathTo("subject-manager"),
    };
  }
  if (!newest) {
    return {
      title: "Sit your first paper",
      body: "Pick any year. Your progress starts there.",
      route: pathTo("tests"),
    };
  }
  const names = newest.subjects.map(({ name }) => name).join(", ");
  const missed = newest.subjects.reduce(
    (sum, { total = 0, correct = 0 }) => sum + Math.max(0, total - correct),
    0,
  );
  if (missed > 0 && daysSince(newest.timestamp, now) <= FRESH_DAYS) {
    return {
      title: `Review ${names}`,
      body: `${counted(missed, "question")} to put right.`,
      route: pathTo("review", { result: newest.id }),
    };
  }
  return { title: "Sit a paper", body: `Your last was ${names}.`, route: pathTo("tests") };
}

function unfinished({ source, subjects, run }: TestSession) {
  const paper = source && [source.examBody?.toUpperCase(), source.year, source.title].join(" ").trim();
  const { answered, total } = countAnswers(run?.questions ?? {});
  return {
    title: paper || Object.keys(subjects).join(", ") || "Your test",
    body:
      answered > 0 ? `${answered} of ${total} answered. Carry on.` : `${counted(total, "question")} waiting.`,
  };
}
