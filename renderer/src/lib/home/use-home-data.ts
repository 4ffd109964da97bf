import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { localDayIso } from "#common/calendar-days.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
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
    history: useStored(stored.testHistory),
    tasks: useStored(stored.studyTasks),
    mistakes: useStored(stored.mistakeLedger),
    activeTest: useSessionProgress(),
  };
  // The streak needs them, and they may arrive from another computer.
  useStored(stored.studyDays);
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
