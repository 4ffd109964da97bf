import { memo, type ReactNode, useEffect, useRef } from "react";
import type { TutorConversation } from "~/lib/tutor/conversations.ts";
import { useReplyVoice } from "~/lib/tutor/use-reply-voice.ts";
import { Question } from "./question.tsx";
import { Reply } from "./reply.tsx";

interface MessageListProps {
  conversation: TutorConversation;
  /** How many messages to show; all if undefined. */
  length: number | undefined;
  isPending: boolean;
  onRegenerate: (index: number) => void;
  /** Rendered after the messages. */
  children: ReactNode;
}

/** Memoized, so that a long conversation doesn't render on every key press in the composer. */
export const MessageList = memo(
  ({ conversation, length, isPending, onRegenerate, children }: MessageListProps) => {
    const pane = useRef<HTMLDivElement>(null);
    const voice = useReplyVoice();
    const messages = conversation.messages.slice(0, length);

    // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls to each new message and to the typing dots
    useEffect(() => {
      const last = pane.current?.querySelector<HTMLElement>(".chat-column > :last-child");
      // Scrolls to the start of a long answer. A single message is the greeting, which stays above the suggested
      // questions.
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
