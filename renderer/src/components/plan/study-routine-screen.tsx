import { useState } from "react";
import { useSearchParams } from "react-router";
import { Action } from "~/components/action.tsx";
import { ChoiceCard, Segmented, ToggleChip } from "~/components/choices.tsx";
import { Screen, Section } from "~/components/page-kit.tsx";
import { StatTile } from "~/components/stat-tile.tsx";
import { SubjectDot } from "~/components/subject-dot.tsx";
import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import {
  DAILY_GOALS,
  loadStudyPlan,
  PLAN_TEMPLATES,
  type StudyPlanSettings,
  saveStudyPlan,
  WEEK_DAYS,
  weeklyFocus,
  withDayToggled,
} from "~/lib/plan/study-routine.ts";
import { tell } from "~/lib/tell.ts";
import { counted } from "~/lib/words/counted.ts";

const GOALS = DAILY_GOALS.map((hours) => ({ id: String(hours), label: `${hours}h` }));

export function StudyRoutineScreen() {
  const [query] = useSearchParams();
  const [settings, setSettings] = useState(loadStudyPlan);
  const { template, goalHours, activeDays } = settings;
  const change = (fields: Partial<StudyPlanSettings>) => setSettings({ ...settings, ...fields });

  function save() {
    if (activeDays.length === 0) return tell.error("Choose at least one study day.");
    if (saveStudyPlan(settings)) tell.success("Study plan saved — your goal and schedule are updated.");
    else tell.error("Your study plan can't be stored: the storage Vazuzevu uses here is full.");
  }
  return (
    <Screen
      title="Study routine"
      subtitle="Build your daily habit"
      back={pathTo("plan")}
      rail={<WeeksFocus settings={settings} wanted={query.get("subject")} />}
    >
      <Section title="Study Plan">
        <div className="grid gap-2.5 sm:grid-cols-3">
          {PLAN_TEMPLATES.map(({ id, title, hours, description }) => (
            <ChoiceCard
              key={id}
              name="template"
              title={title}
              note={description}
              isChosen={id === template}
              onChoose={() => change({ template: id, goalHours: hours })}
            />
          ))}
        </div>
      </Section>
      <Section title="Daily Study Goal">
        <div className="flex flex-wrap items-center justify-between gap-4 px-1">
          <p>
            <span className="figure">{goalHours}</span> {goalHours === 1 ? "hour" : "hours"} / day
          </p>
          <Segmented
            label="Hours a day"
            items={GOALS}
            value={String(goalHours)}
            onChange={(hours) => change({ goalHours: Number(hours) })}
          />
        </div>
      </Section>
      <Section title="Study Days" meta={`${counted(activeDays.length, "day")} selected`}>
        <div className="chips">
          {WEEK_DAYS.map(({ key, name }) => (
            <ToggleChip
              key={key}
              isOn={activeDays.includes(key)}
              onClick={() => change({ activeDays: withDayToggled(activeDays, key) })}
            >
              {name}
            </ToggleChip>
          ))}
        </div>
      </Section>
      <Action onClick={save}>Save Study Plan</Action>
    </Screen>
  );
}

function WeeksFocus({ settings, wanted }: { settings: StudyPlanSettings; wanted: string | null }) {
  const { activeDays, goalHours } = settings;
  const [subjects] = useState(getPlanSubjects);
  const weekly = activeDays.length * goalHours;
  return (
    <section className="card">
      <h2 className="strong">This Week's Focus</h2>
      {subjects.length === 0 && !wanted ? (
        <p className="note mt-1">
          Download a few subjects in Subject Manager and we'll spread them across your study days
          automatically.
        </p>
      ) : (
        <ul className="mt-2 grid gap-2">
          {weeklyFocus(activeDays, subjects, wanted).map(({ day, subject }) => (
            <li key={day} className="flex items-center justify-between gap-3">
              <span className="text-muted-foreground">{day}</span>
              <span className="flex items-center gap-2">
                <SubjectDot subject={subject} />
                {subject}
              </span>
            </li>
          ))}
        </ul>
      )}
      <dl className="mt-4 flex justify-between gap-3 border-t pt-3.5">
        <StatTile label="Per week" value={`${weekly}h`} />
        <StatTile label="Per month" value={`${4 * weekly}h`} />
        <StatTile label="Study days" value={activeDays.length} />
      </dl>
    </section>
  );
}
