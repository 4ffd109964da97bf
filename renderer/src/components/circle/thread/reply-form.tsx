import { SendHorizontal, X } from "lucide-react";
import type { FormEvent, KeyboardEvent, RefObject } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import type { ReplyDraft } from "~/lib/circle/draft.ts";

const PLACEHOLDERS = {
  question: "Explain it in your own words",
  milestone: "Say something kind",
  post: "Write a reply",
};

interface ReplyFormProps {
  /** Decides the placeholder. */
  kind: keyof typeof PLACEHOLDERS;
  box: RefObject<HTMLTextAreaElement | null>;
  text: string;
  setText: (text: string) => void;
  /** The reply that the student is replying to, or null for the post itself. */
  target: ReplyDraft["target"];
  setTarget: (target: null) => void;
  isSending: boolean;
  send: () => void;
}

/** Stays at the bottom of the window while the thread scrolls. */
export function ReplyForm({ kind, box, text, setText, target, setTarget, isSending, send }: ReplyFormProps) {
  const submit = (event: FormEvent) => {
    event.preventDefault();
    send();
  };
  const sendWithKeys = (press: KeyboardEvent) => {
    if (press.key !== "Enter" || !(press.ctrlKey || press.metaKey)) return;
    press.preventDefault();
    send();
  };
  return (
    <form onSubmit={submit} className="reply-form">
      {target && (
        <p className="note flex items-center gap-1 pl-4.5">
          Replying to {target.author.name}
          <IconButton
            icon={X}
            label="Stop replying to this person"
            className="size-8"
            onClick={() => setTarget(null)}
          />
        </p>
      )}
      <div className="message-box bg-popover">
        <textarea
          ref={box}
          className="pl-3.5"
          aria-label={kind === "question" && !target ? "Your explanation" : "Your reply"}
          placeholder={PLACEHOLDERS[target ? "post" : kind]}
          rows={1}
          maxLength={10_000}
          readOnly={isSending}
          value={text}
          onChange={(event) => setText(event.target.value)}
          onKeyDown={sendWithKeys}
        />
        <IconButton
          type="submit"
          icon={SendHorizontal}
          label="Send (Ctrl+Enter)"
          busy={isSending}
          disabled={text.trim() === ""}
          className="send-button"
        />
      </div>
    </form>
  );
}
