import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { localDayIso } from "#common/calendar-days.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { useStudyHistory } from "../practice/history/use-study-history.ts";
import { useSessionProgress } from "../practice/use-session-progress.ts";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { useToday } from "../use-clock.ts";
import { type HomeData, homeDataOf, queryBank } from "./home-data.ts";

/** Returns data from local storage at once, and completes it when the question bank has replied. */
export function useHomeData(): HomeData {
  const today = useToday();
  const records = {
    stats: useStored(stored.userStats),
    history: useStudyHistory(),
    tasks: useStored(stored.studyTasks),
    mistakes: useStored(stored.mistakeLedger),
    activeTest: useSessionProgress(),
  };
  const subjects = getInstalledSubjectNames(records.stats);
  const { data: bankData } = useQuery({
    queryKey: ["home", subjects, localDayIso(today)],
    queryFn: () => queryBank(subjects),
    // Always refetch: the student may come back from a test or from their flashcards.
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  return homeDataOf(records, today, bankData);
}
