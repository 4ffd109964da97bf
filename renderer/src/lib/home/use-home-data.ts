import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { localDayIso } from "#common/calendar-days.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { useSessionProgress } from "../practice/use-session-progress.ts";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { useToday } from "../use-clock.ts";
import { askBank, type HomeData, homeDataOf } from "./home-data.ts";

/** Drawn from this computer's records at once, and completed when the question bank has answered. */
export function useHomeData(): HomeData {
  const today = useToday();
  const records = {
    stats: useStored(stored.userStats),
    history: useStored(stored.testHistory),
    tasks: useStored(stored.studyTasks),
    mistakes: useStored(stored.mistakeLedger),
    activeTest: useSessionProgress(),
  };
  const subjects = getInstalledSubjectNames(records.stats);
  const { data: answer } = useQuery({
    queryKey: ["home", subjects, localDayIso(today)],
    queryFn: () => askBank(subjects),
    // The student may come back from a test or from their flashcards.
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  return homeDataOf(records, today, answer);
}
