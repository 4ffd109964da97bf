import { type FormEvent, useId, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Segmented } from "~/components/choices.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { DateInput, Field, FieldGroup, Input } from "~/components/field.tsx";
import { mistakeIn, PRIORITY_LABELS } from "~/lib/plan/plan-view.ts";
import { estimateMins, type StudyTask } from "~/lib/plan/study-tasks.ts";

const PRIORITIES = (["high", "med", "low"] as const).map((id) => ({ id, label: PRIORITY_LABELS[id] }));

interface EditTaskDialogProps {
  task: StudyTask | null;
  today: string;
  onClose: () => void;
  onSave: (task: StudyTask, fields: Partial<StudyTask>) => void;
}

export function EditTaskDialog({ task, today, onClose, onSave }: EditTaskDialogProps) {
  const form = useId();
  return (
    <Dialog
      open={task !== null}
      onOpenChange={onClose}
      title="Edit task"
      description="Changes you make here are kept — the plan will not overwrite them."
      footer={
        <>
          <Action kind="secondary" onClick={onClose}>
            Cancel
          </Action>
          <Action type="submit" form={form}>
            Save
          </Action>
        </>
      }
    >
      {task && (
        <EditTaskForm
          id={form}
          task={task}
          today={today}
          onSave={(fields) => {
            onSave(task, fields);
            onClose();
          }}
        />
      )}
    </Dialog>
  );
}

interface EditTaskFormProps {
  id: string;
  task: StudyTask;
  today: string;
  onSave: (fields: Partial<StudyTask>) => void;
}

function EditTaskForm({ id, task, today, onSave }: EditTaskFormProps) {
  const [title, setTitle] = useState(task.title);
  const [day, setDay] = useState(task.dueDate);
  const [priority, setPriority] = useState(task.priority);
  const [minutes, setMinutes] = useState(String(estimateMins(task)));
  const [mistake, setMistake] = useState<ReturnType<typeof mistakeIn>>(null);

  function submit(event: FormEvent) {
    event.preventDefault();
    const found = mistakeIn({ title, day, minutes }, today);
    setMistake(found);
    if (found) return;
    onSave({
      title: title.trim(),
      dueDate: day,
      priority,
      estimatedMins: Math.round(Number(minutes)),
      edited: true,
    });
  }
  return (
    <form id={id} noValidate className="grid gap-4" onSubmit={submit}>
      <Field label="Title" error={mistake?.title}>
        <Input value={title} onChange={(event) => setTitle(event.target.value)} />
      </Field>
      <div className="grid gap-4 sm:grid-cols-[minmax(0,1fr)_auto]">
        <Field label="Date" error={mistake?.day}>
          <DateInput min={today} value={day} onChange={(event) => setDay(event.target.value)} />
        </Field>
        <FieldGroup label="Priority">
          <Segmented label="Priority" items={PRIORITIES} value={priority} onChange={setPriority} />
        </FieldGroup>
        <Field label="Minutes" error={mistake?.minutes}>
          <Input
            type="number"
            min={5}
            max={480}
            step={5}
            value={minutes}
            onChange={(event) => setMinutes(event.target.value)}
          />
        </Field>
      </div>
    </form>
  );
}
