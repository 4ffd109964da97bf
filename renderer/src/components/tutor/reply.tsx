import clsx from "clsx";
import { Copy, type LucideIcon, RefreshCw, Square, ThumbsDown, ThumbsUp, Volume2 } from "lucide-react";
import { memo, useMemo } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { tell } from "~/lib/tell.ts";
import type { TutorMessage } from "~/lib/tutor/conversations.ts";
import { setFeedback } from "~/lib/tutor/feedback.ts";
import { renderMarkdown } from "~/lib/tutor/reply-html.ts";
import type { useReplyVoice } from "~/lib/tutor/use-reply-voice.ts";
import { copyText } from "~/lib/words/share-text.ts";

interface ReplyProps {
  message: TutorMessage;
  voice: ReturnType<typeof useReplyVoice>;
  hasActions: boolean;
  onRegenerate: () => void;
}

export function Reply({ message, voice, hasActions, onRegenerate }: ReplyProps) {
  const isRead = voice.readId === message.id;
  return (
    <article className="chat-reply">
      <header>
        <span aria-hidden className="avatar">
          AI
        </span>
        <span className="label">Vazuzevu AI</span>
        <SmallButton
          icon={isRead ? Square : Volume2}
          label={isRead ? "Stop reading" : "Read aloud"}
          onClick={() => voice.toggle(message)}
        />
      </header>
      {message.content && <ReplyText content={message.content} />}
      {message.content && hasActions && <ReplyActions message={message} onRegenerate={onRegenerate} />}
    </article>
  );
}

const ReplyText = memo(({ content }: { content: string }) => {
  const html = useMemo(() => renderMarkdown(content), [content]);
  return (
    <RichText as="div" mode="prepared">
      {html}
    </RichText>
  );
});

function ReplyActions({ message, onRegenerate }: Pick<ReplyProps, "message" | "onRegenerate">) {
  const { [message.id]: rating } = useStored(stored.tutorRatings);
  const copy = () =>
    copyText(message.content).then(
      () => tell.success("Copied to the clipboard"),
      () => tell.error("This could not be copied."),
    );
  return (
    <footer>
      <SmallButton icon={Copy} label="Copy" onClick={copy} />
      <SmallButton icon={RefreshCw} label="Regenerate" onClick={onRegenerate} />
      <SmallButton
        icon={ThumbsUp}
        label="Good response"
        isOn={rating === "like"}
        onClick={() => setFeedback(message.id, "like")}
      />
      <SmallButton
        icon={ThumbsDown}
        label="Poor response"
        isOn={rating === "dislike"}
        onClick={() => setFeedback(message.id, "dislike")}
      />
    </footer>
  );
}

interface SmallButtonProps {
  icon: LucideIcon;
  label: string;
  isOn?: boolean;
  onClick: () => void;
}

const SmallButton = ({ isOn, ...props }: SmallButtonProps) => (
  <IconButton aria-pressed={isOn} className={clsx("size-9", isOn && "[&>svg]:fill-current")} {...props} />
);
