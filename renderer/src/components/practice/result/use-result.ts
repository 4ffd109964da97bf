import { useState } from "react";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import { previousAttempt } from "~/lib/practice/papers/paper-progress.ts";
import { summaryOf, topicLosses } from "~/lib/practice/result/result-summary.ts";
import { flattenResultQuestions, type TestResult } from "~/lib/practice/results.ts";

/** The summary of a result, memoized. */
export const useResult = (result: TestResult) =>
  useState(() => ({
    summary: summaryOf(result),
    questions: flattenResultQuestions(result),
    losses: topicLosses(result),
    previous: previousAttempt(result, getTestHistory()),
  }))[0];
