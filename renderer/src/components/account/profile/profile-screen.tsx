import "./profile.css";
import { CoveredSyllabi } from "~/components/plan/covered-syllabi.tsx";
import { ActivityHeatmap } from "~/components/practice/history/activity-heatmap.tsx";
import { ReadinessPanel } from "~/components/practice/history/readiness-panel.tsx";
import { computeStats } from "~/lib/home/dashboard-stats.ts";
import { useStudyHistory } from "~/lib/practice/history/use-study-history.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { useToday } from "~/lib/use-clock.ts";
import { AccountLinks } from "./account-links.tsx";
import { ProfileHeader } from "./profile-header.tsx";
import { YourExam } from "./your-exam.tsx";

/** The profile page: the student's details, activity and exam readiness. */
export function ProfileScreen() {
  useStored(stored.user);
  useStored(stored.userStats);
  useStudyHistory();
  const stats = computeStats(useToday());
  return (
    <main className="screen profile">
      <ProfileHeader {...stats} />
      <div className="grid content-start gap-4">
        <ActivityHeatmap withoutStreak />
        <ReadinessPanel subjects={stats.subjects} />
      </div>
      <aside aria-label="More">
        <YourExam />
        <section aria-label="Syllabus covered" className="card">
          <h2 className="lead">Syllabus covered</h2>
          <CoveredSyllabi subjects={stats.subjects} />
        </section>
        <AccountLinks />
      </aside>
    </main>
  );
}
