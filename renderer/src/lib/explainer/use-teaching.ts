import { useEffect, useEffectEvent, useState } from "react";
import { type ExplainerBeat, type TeachingMode, tutor } from "#common/api/tutor.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { whyFailed } from "../api/why-failed.ts";

interface Teaching {
  /** The latest lesson, with a number that identifies it. */
  lesson: { number: number; title: string; beats: ExplainerBeat[] } | null;
  isBusy: boolean;
  /** Error message if the last lesson couldn't be loaded. */
  failure: string;
}

export interface TaughtTopic {
  subject: string;
  topic: string;
  subtopic: string;
}

/** A topic taught by the tutor, which the student can have explained again in other ways. */
export function useTeaching({ subject, topic, subtopic }: TaughtTopic) {
  const [teaching, setTeaching] = useState<Teaching>({ lesson: null, isBusy: true, failure: "" });
  const { lesson } = teaching;

  async function teach(mode: TeachingMode, signal?: AbortSignal) {
    setTeaching({ lesson, isBusy: true, failure: "" });
    try {
      const { explainer } = await call(tutor.explainer, {
        signal,
        body: {
          subject,
          topic,
          mode,
          subtopic: subtopic || undefined,
          priorSummary: (lesson && narrationOf(lesson.beats)) || undefined,
        },
      });
      const number = (lesson?.number ?? 0) + 1;
      if (!signal?.aborted) setTeaching({ lesson: { number, ...explainer }, isBusy: false, failure: "" });
    } catch (error) {
      if (!signal?.aborted) setTeaching({ lesson, isBusy: false, failure: reasonOf(error) });
    }
  }

  const begin = useEffectEvent((signal: AbortSignal) => void teach("teach", signal));
  useEffect(() => {
    const leaving = new AbortController();
    begin(leaving.signal);
    return () => leaving.abort();
  }, []);

  return { ...teaching, teach: (mode: TeachingMode) => void teach(mode) };
}

const LONGEST_SUMMARY = 900;

/** The spoken text, which the server needs to explain it differently next time. */
const narrationOf = (beats: ExplainerBeat[]) =>
  beats
    .map(({ say }) => say)
    .filter(Boolean)
    .join(" ")
    .slice(0, LONGEST_SUMMARY);

const REASONS: Record<number, string> = {
  429: "You have asked for a lot of lessons today. Try again shortly.",
  502: "The lesson came back incomplete. Try asking again.",
  503: "Zorby is busy right now. Try again shortly.",
};

const reasonOf = (error: unknown) =>
  (error instanceof ApiError && REASONS[error.status]) ||
  whyFailed("Could not reach Vazuzevu. Check your connection and try again.");
