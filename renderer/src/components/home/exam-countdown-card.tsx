import clsx from "clsx";
import { Pencil } from "lucide-react";
import { type FormEvent, useRef, useState } from "react";
import { dayInWords, todayIso } from "#common/calendar-days.ts";
import { Action } from "~/components/action.tsx";
import { Chips, choicesOf } from "~/components/choices.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { DateInput, Field, FieldGroup, Input } from "~/components/field.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { EXAM_NAMES } from "~/lib/account/exam-tracks.ts";
import { type ExamCountdown, getExamAhead, saveExamCountdown } from "~/lib/home/exam-countdown.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { tell } from "~/lib/tell.ts";
import { useToday } from "~/lib/use-clock.ts";
import { counted } from "~/lib/words/counted.ts";

const OTHER = "Other";
const EXAM_NAME_CHOICES = choicesOf([...EXAM_NAMES, "BECE", OTHER]);

export function ExamCountdownCard() {
  const exam = getExamAhead(useToday(), useStored(stored.userStats));
  const [isEditing, setIsEditing] = useState(false);

  function save(name: string, date: string) {
    const saved = name.trim() || "Exam";
    if (date) saveExamCountdown(saved, date);
    const next = getExamAhead();
    // The card shows the next exam only, so a change to another exam's date would otherwise be invisible.
    if (date && next.name !== saved) tell.success(`Saved: ${saved} on ${dayInWords(date)}.`);
    setIsEditing(false);
  }
  return (
    <section className="card">
      <header className="flex h-6 items-center justify-between">
        <h2 className="strong">Exam Countdown</h2>
        <IconButton icon={Pencil} label="Edit Exam" className="-mr-3" onClick={() => setIsEditing(true)} />
      </header>
      <div className="mt-2.5 flex items-center gap-4">
        <p className={clsx("figure", exam.daysLeft < 30 ? "text-warning" : "text-primary")}>
          {exam.daysLeft}
        </p>
        <div className="min-w-0">
          <p className="note">days left</p>
          <p className="strong flex flex-wrap items-center gap-x-2">
            {exam.name} {exam.isSuggestion && <Pill>Suggested</Pill>}
          </p>
          <p className="note">{dayInWords(exam.date)}</p>
        </div>
      </div>
      <Dialog
        open={isEditing}
        onOpenChange={setIsEditing}
        title="Edit Exam Details"
        description="Choose your upcoming exam and set the date so we can count down for you."
      >
        <ExamForm exam={exam} onSave={save} />
      </Dialog>
    </section>
  );
}

interface ExamFormProps {
  exam: ExamCountdown;
  onSave: (name: string, date: string) => void;
}

function ExamForm({ exam, onSave }: ExamFormProps) {
  const [name, setName] = useState(exam.isSuggestion ? "" : exam.name);
  const [date, setDate] = useState(exam.date);
  const ownName = useRef<HTMLInputElement>(null);
  const others = exam.all.filter((other) => other.name !== exam.name);

  function submit(event: FormEvent) {
    event.preventDefault();
    onSave(name, date);
  }
  return (
    <form className="grid gap-4" onSubmit={submit}>
      <FieldGroup label="Exam Name">
        <Chips
          items={EXAM_NAME_CHOICES}
          value={name}
          onChange={(choice) => (choice === OTHER ? ownName.current?.select() : setName(choice))}
        />
        <Input
          ref={ownName}
          aria-label="Exam name of your own"
          placeholder="Or type custom exam name…"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      </FieldGroup>
      {others.length > 0 && (
        <div>
          <p className="label">Your other exams</p>
          <ul className="note">
            {others.map((other) => (
              <li key={other.name}>
                {other.name} — {other.date} ({counted(other.daysLeft, "day")})
              </li>
            ))}
          </ul>
        </div>
      )}
      <Field label="Exam Date">
        <DateInput min={todayIso()} value={date} onChange={(event) => setDate(event.target.value)} />
      </Field>
      <Action type="submit" className="mt-1">
        Save Changes
      </Action>
    </form>
  );
}
