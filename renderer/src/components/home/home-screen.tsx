import { homeSummary } from "~/lib/home/home-data.ts";
import { useHomeData } from "~/lib/home/use-home-data.ts";
import "./home.css";
import { useSurfaceFlag } from "~/lib/flags.ts";
import { ContentUpdateBanner } from "./content-update-banner.tsx";
import { ExamCountdownCard } from "./exam-countdown-card.tsx";
import { FlashcardReminderCard } from "./flashcard-reminder.tsx";
import { FocusTimerEntry } from "./focus-timer-entry.tsx";
import { GreetingCard } from "./greeting-card.tsx";
import { NextStepCard } from "./next-step-card.tsx";
import { PastQuestionsCard } from "./past-questions-card.tsx";
import { HomeStatusPills } from "./status-pills.tsx";
import { TodaysTasksCard } from "./todays-tasks-card.tsx";
import { UpdatesCarousel } from "./updates-carousel.tsx";
import { YourSubjectsList } from "./your-subjects.tsx";

export function HomeScreen() {
  const data = useHomeData();
  const hasStatus = useSurfaceFlag("learn_hub_v2_enabled");
  const summary = homeSummary(data.context);
  return (
    <main className="screen home">
      {hasStatus && <HomeStatusPills />}
      <div className="home-main">
        <ContentUpdateBanner />
        <GreetingCard>{summary && <p className="strong mt-1">{summary}</p>}</GreetingCard>
        <NextStepCard data={data} />
        <PastQuestionsCard subjects={data.subjects} />
        <YourSubjectsList data={data} />
      </div>
      <aside aria-label="Today" className="home-side side-column gap-3.5">
        <ExamCountdownCard />
        <TodaysTasksCard />
        <div className="surface rows">
          <FlashcardReminderCard />
          <FocusTimerEntry />
        </div>
        <UpdatesCarousel />
      </aside>
    </main>
  );
}
