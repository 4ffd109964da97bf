import { Paperclip, SendHorizontal, X } from "lucide-react";
import {
  type ChangeEvent,
  type FormEvent,
  type KeyboardEvent,
  type RefObject,
  useRef,
  useState,
} from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { tell } from "~/lib/tell.ts";
import { questionPhoto } from "~/lib/tutor/photo.ts";

interface ComposerProps {
  ref: RefObject<HTMLTextAreaElement | null>;
  text: string;
  onType: (text: string) => void;
  /** An answer is being generated. The student can't send another question during that time. */
  isPending: boolean;
  onSend: (photo?: string) => void;
}

export function Composer({ ref, text, onType, isPending, onSend }: ComposerProps) {
  const [photo, setPhoto] = useState<string>();
  const picker = useRef<HTMLInputElement>(null);
  const canSend = !isPending && (text.trim() !== "" || photo !== undefined);

  async function attach({ currentTarget }: ChangeEvent<HTMLInputElement>) {
    const [file] = currentTarget.files ?? [];
    // Clears the input, so that choosing the same file again triggers another change event.
    currentTarget.value = "";
    if (!file?.type.startsWith("image/")) return;
    try {
      setPhoto(await questionPhoto(file));
    } catch (error) {
      tell.error((error as Error).message);
    }
  }
  function send(event: FormEvent) {
    event.preventDefault();
    if (!canSend) return;
    onSend(photo);
    setPhoto(undefined);
    ref.current?.focus();
  }
  function onKeyDown(press: KeyboardEvent) {
    // During text composition Enter confirms the character and must not send the message.
    if (press.key === "Enter" && !press.shiftKey && !press.nativeEvent.isComposing) send(press);
  }
  return (
    <form className="composer message-box" onSubmit={send}>
      {photo && (
        <div className="composer-photo">
          <img src={photo} alt="attachment preview" />
          <IconButton icon={X} label="Remove photo" onClick={() => setPhoto(undefined)} />
        </div>
      )}
      <IconButton icon={Paperclip} label="Attach a photo" onClick={() => picker.current?.click()} />
      <input ref={picker} type="file" accept="image/*" hidden onChange={attach} />
      <textarea
        ref={ref}
        rows={1}
        aria-label="Ask me anything"
        placeholder="Ask me anything…"
        value={text}
        onChange={(event) => onType(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <IconButton
        type="submit"
        icon={SendHorizontal}
        label="Send"
        disabled={!canSend}
        className="send-button"
      />
    </form>
  );
}
