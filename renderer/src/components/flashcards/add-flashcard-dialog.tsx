import { type FormEvent, useId, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { Field, FormError, TextArea } from "~/components/field.tsx";
import { tell } from "~/lib/tell.ts";

interface AddFlashcardDialogProps {
  open: boolean;
  onClose: () => void;
  /** Throws if the card can't be stored. */
  onSave: (front: string, back: string) => void;
}

/** A form for a new card. Closing it keeps the text until the card is saved. */
export function AddFlashcardDialog({ open, onClose, onSave }: AddFlashcardDialogProps) {
  const form = useId();
  const [front, setFront] = useState("");
  const [back, setBack] = useState("");
  const [failure, setFailure] = useState("");

  const save = (event: FormEvent) => {
    event.preventDefault();
    if (!front.trim() || !back.trim()) return tell.error("Please fill both sides of the card.");
    try {
      onSave(front.trim(), back.trim());
    } catch (error) {
      setFailure((error as Error).message);
      throw error;
    }
    for (const empty of [setFront, setBack, setFailure]) empty("");
    onClose();
    tell.success("Card added.");
  };

  return (
    <Dialog
      open={open}
      onOpenChange={onClose}
      title="Add New Flashcard"
      footer={
        <>
          <Action kind="secondary" onClick={onClose}>
            Cancel
          </Action>
          <Action type="submit" form={form}>
            Save Card
          </Action>
        </>
      }
    >
      <form id={form} onSubmit={save} className="grid gap-4">
        <Field label="Question (Front)">
          <TextArea
            autoFocus
            rows={3}
            placeholder="e.g. Newton's Second Law"
            value={front}
            onChange={(event) => setFront(event.target.value)}
          />
        </Field>
        <Field label="Answer (Back)">
          <TextArea
            rows={3}
            placeholder="e.g. F = ma"
            value={back}
            onChange={(event) => setBack(event.target.value)}
          />
        </Field>
        <FormError>{failure}</FormError>
      </form>
    </Dialog>
  );
}
