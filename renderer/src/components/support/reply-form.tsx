import { useQueryClient } from "@tanstack/react-query";
import { type FormEvent, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Field, TextArea } from "~/components/field.tsx";
import { whyFailed } from "~/lib/api/why-failed.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useTyped } from "~/lib/storage/use-typed.ts";
import { replyTo } from "~/lib/support/tickets.ts";

export function ReplyForm({ id }: { id: string }) {
  const [text, setText] = useTyped(stored.ticketReply(id), (text) => text === "");
  const [error, setError] = useState("");
  const [isSending, setIsSending] = useState(false);
  const client = useQueryClient();

  async function send(submission: FormEvent) {
    submission.preventDefault();
    const reply = text.trim();
    if (reply === "") return;
    setError("");
    setIsSending(true);
    try {
      await replyTo(id, reply);
      // The student may have gone on writing.
      setText((latest) => (latest.trim() === reply ? null : latest));
      await client.invalidateQueries({ queryKey: ["tickets"] });
    } catch {
      setError(whyFailed("Failed to send reply — please check your connection and try again."));
    }
    setIsSending(false);
  }
  return (
    <form className="mx-auto flex max-w-176 items-end gap-3" onSubmit={send}>
      <Field label="Your reply" error={error} className="flex-1">
        <TextArea
          rows={3}
          placeholder="Write a reply…"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </Field>
      <Action type="submit" busy={isSending && "Sending…"}>
        Send Reply
      </Action>
    </form>
  );
}
