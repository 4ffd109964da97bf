import clsx from "clsx";
import { Plus } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Sheet } from "~/components/sheet.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { subjectAccent } from "~/lib/subjects/subject-names.ts";

interface SubjectSheetProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  subjects: string[];
  subject: string;
  onChoose: (subject: string) => void;
}

export const SubjectSheet = ({ open, onOpenChange, subjects, subject, onChoose }: SubjectSheetProps) => (
  <Sheet
    open={open}
    onOpenChange={onOpenChange}
    title="Your subjects"
    description={`${subjects.length} subjects. Lessons, notes and practice follow the one you choose.`}
  >
    <div role="radiogroup" aria-label="Subject" className="surface rows mb-4">
      {subjects.map((name) => (
        // biome-ignore lint/a11y/useSemanticElements: in native radio buttons an arrow key would choose a subject and close the sheet
        <button
          key={name}
          type="button"
          role="radio"
          aria-checked={name === subject}
          className={clsx("row", name === subject && "current")}
          onClick={() => {
            onChoose(name);
            onOpenChange(false);
          }}
        >
          <i
            className={clsx(
              "subject h-4.5 w-7 flex-none rounded-full border-3 border-subject",
              name === subject && "bg-subject",
            )}
            style={{ "--subject": subjectAccent(name) }}
          />
          <span className="strong">{name}</span>
        </button>
      ))}
    </div>
    <Action kind="secondary" href={pathTo("subject-manager")} className="w-full">
      <Plus size={20} />
      Add another subject
    </Action>
  </Sheet>
);
