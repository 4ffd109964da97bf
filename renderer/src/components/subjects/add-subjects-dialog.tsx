import { Plus } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { SearchInput } from "~/components/field.tsx";
import { useListedSubjects } from "~/lib/subjects/use-listed-subjects.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import { SubjectsToAdd } from "./add-subjects.tsx";
import { useSubjectActions } from "./use-subject-actions.ts";

/** Lets the student add a subject without leaving a page where they have already made choices. */
export function AddSubjectsAction() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Action kind="quiet" onClick={() => setOpen(true)}>
        <Plus size={18} /> Add subjects
      </Action>
      <Dialog wide open={isOpen} onOpenChange={setOpen} title="Add subjects">
        <AddSubjectsHere />
      </Dialog>
    </>
  );
}

function AddSubjectsHere() {
  const { addable } = useListedSubjects(useSubjectNames());
  const { dialog, ...actions } = useSubjectActions();
  const [search, setSearch] = useState("");
  return (
    <div className="grid gap-3.5">
      <SearchInput
        label="Search subjects"
        placeholder="Search subjects"
        value={search}
        onChange={setSearch}
      />
      <SubjectsToAdd subjects={addable} search={search} actions={actions} />
      {dialog}
    </div>
  );
}
