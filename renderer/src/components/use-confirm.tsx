import { type FormEvent, useId, useState } from "react";
import { Action } from "./action.tsx";
import { Dialog } from "./dialog.tsx";
import { Field, Input } from "./field.tsx";

export interface ConfirmOptions {
  title: string;
  description?: string;
  confirmLabel?: string;
  cancelLabel?: string;
  destructive?: boolean;
  /** Asks for a text. Without `validate` any non-empty text is accepted. */
  input?: {
    label: string;
    type?: string;
    placeholder?: string;
    /** Returns the error message for a text, or null if it is valid. */
    validate?: (text: string) => string | null;
  };
}

interface Request {
  options: ConfirmOptions;
  isOpen: boolean;
  settle: (answer: boolean | string) => void;
}

/**
 * Opens one dialog at a time and returns a promise for the student's answer. Render `dialog` anywhere in the
 * component.
 */
export function useConfirm() {
  const [request, setRequest] = useState<Request>();
  const [text, setText] = useState("");

  const ask = (options: ConfirmOptions) =>
    new Promise<boolean | string>((settle) => {
      setText("");
      setRequest({ options, isOpen: true, settle });
    });

  const answer = (isConfirmed: boolean) => {
    if (!request) return;
    // Keeps the text during the closing animation.
    setRequest({ ...request, isOpen: false });
    request.settle(request.options.input ? (isConfirmed ? text : "") : isConfirmed);
  };

  return {
    /** Resolves to true if the student confirms. */
    confirm: async (options: ConfirmOptions) => Boolean(await ask(options)),
    /** Resolves to the typed text, or to an empty string if the student cancels. */
    prompt: async (options: ConfirmOptions) => {
      const typed = await ask(options);
      return typeof typed === "string" ? typed : "";
    },
    dialog: request && <Question request={request} text={text} onType={setText} onAnswer={answer} />,
  };
}

interface QuestionProps {
  request: Request;
  text: string;
  onType: (text: string) => void;
  onAnswer: (isConfirmed: boolean) => void;
}

function Question({ request, text, onType, onAnswer }: QuestionProps) {
  const { title, description, confirmLabel, cancelLabel, destructive, input } = request.options;
  const form = useId();
  const mistake = input ? (input.validate?.(text) ?? (text === "" ? "Required" : null)) : null;

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!mistake) onAnswer(true);
  };

  return (
    <Dialog
      open={request.isOpen}
      onOpenChange={() => onAnswer(false)}
      title={title}
      description={description}
      footer={
        <>
          <Action kind="secondary" onClick={() => onAnswer(false)}>
            {cancelLabel ?? "Cancel"}
          </Action>
          <Action
            kind={destructive ? "destructive" : "primary"}
            disabled={mistake !== null}
            autoFocus={!input}
            {...(input ? { type: "submit", form } : { onClick: () => onAnswer(true) })}
          >
            {confirmLabel ?? "Confirm"}
          </Action>
        </>
      }
    >
      {input && (
        <form id={form} onSubmit={submit}>
          <Field label={input.label} error={text !== "" && mistake}>
            <Input
              autoFocus
              type={input.type ?? "text"}
              placeholder={input.placeholder}
              value={text}
              onChange={(event) => onType(event.target.value)}
            />
          </Field>
        </form>
      )}
    </Dialog>
  );
}
