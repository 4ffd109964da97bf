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
  /** Asks for one value; without a `validate` of its own, any text will do. */
  input?: {
    label: string;
    type?: string;
    placeholder?: string;
    /** What is wrong with the text, or null. */
    validate?: (text: string) => string | null;
  };
}

interface Request {
  options: ConfirmOptions;
  isOpen: boolean;
  settle: (answer: boolean | string) => void;
}

/**
 * Asks the student and waits for the answer, one question at a time. The `dialog` has its place anywhere
 * in what the component draws.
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
    // The words stay for as long as the dialog takes to go.
    setRequest({ ...request, isOpen: false });
    request.settle(request.options.input ? (isConfirmed ? text : "") : isConfirmed);
  };

  return {
    /** True when the student confirms. */
    confirm: async (options: ConfirmOptions) => Boolean(await ask(options)),
    /** What the student typed, or nothing. */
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
