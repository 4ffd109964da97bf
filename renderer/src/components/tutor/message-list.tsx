import { memo, type ReactNode, useEffect, useRef } from "react";
import type { TutorConversation } from "~/lib/tutor/conversations.ts";
import { useReplyVoice } from "~/lib/tutor/use-reply-voice.ts";
import { Question } from "./question.tsx";
import { Reply } from "./reply.tsx";

interface MessageListProps {
  conversation: TutorConversation;
  /** How many of its messages are shown; without a number, all. */
  length: number | undefined;
  isPending: boolean;
  onRegenerate: (index: number) => void;
  /** Follows the messages. */
  children: ReactNode;
}

/** Rests while the student types: a long conversation has hundreds of buttons. */
export const MessageList = memo(
  ({ conversation, length, isPending, onRegenerate, children }: MessageListProps) => {
    const pane = useRef<HTMLDivElement>(null);
    const voice = useReplyVoice();
    const messages = conversation.messages.slice(0, length);

    // biome-ignore lint/correctness/useExhaustiveDependencies: what is new comes into sight
    useEffect(() => {
      const last = pane.current?.querySelector<HTMLElement>(".chat-column > :last-child");
      // A long answer is read from its first line on, and the greeting stays above the prompts.
      if (last && messages.length > 1) {
        pane.current?.scrollTo?.({ top: last.offsetTop - 20, behavior: "smooth" });
      }
    }, [messages.length, isPending]);

    return (
      <div ref={pane} className="chat-pane">
        <div className="chat-column">
          {messages.map((message, index) =>
            message.role === "user" ? (
              <Question key={message.id} message={message} />
            ) : (
              <Reply
                key={message.id}
                message={message}
                voice={voice}
                hasActions={!isPending}
                onRegenerate={() => {
                  voice.stop();
                  onRegenerate(index);
                }}
              />
            ),
          )}
          {isPending && (
            <div role="status" aria-label="Vazuzevu AI is writing" className="typing-dots">
              <i />
              <i />
              <i />
            </div>
          )}
          {children}
        </div>
      </div>
    );
  },
);
