import clsx from "clsx";
import { Pin, Plus, Trash2 } from "lucide-react";
import { memo, useState } from "react";
import { Action } from "~/components/action.tsx";
import { SearchInput } from "~/components/field.tsx";
import { useConfirm } from "~/components/use-confirm.tsx";
import { listed, type TutorConversation } from "~/lib/tutor/conversations.ts";
import type { TutorDesk } from "~/lib/tutor/tutor-desk.ts";
import { useDeskState } from "~/lib/tutor/use-tutor-desk.ts";

interface ConversationListProps {
  desk: TutorDesk;
  /** Called after the student has opened another conversation. */
  onChosen?: () => void;
}

/** Memoized, so that it doesn't render on every key press in the composer. */
export const ConversationList = memo(({ desk, onChosen }: ConversationListProps) => {
  const { conversations, activeId } = useDeskState(desk);
  const [search, setSearch] = useState("");
  const { confirm, dialog } = useConfirm();
  const shown = listed(conversations, search);

  async function remove({ id, title }: TutorConversation) {
    const isSure = await confirm({
      title: "Delete this conversation?",
      description: `"${title}" and its messages will be removed from this computer.`,
      confirmLabel: "Delete conversation",
      destructive: true,
    });
    if (isSure) desk.deleteConversation(id);
  }
  function begin() {
    desk.newConversation();
    onChosen?.();
  }
  function choose({ id }: TutorConversation) {
    desk.choose(id);
    onChosen?.();
  }
  return (
    <>
      <Action kind="secondary" className="w-full" onClick={begin}>
        <Plus size={20} />
        New Conversation
      </Action>
      <SearchInput
        label="Search conversations"
        placeholder="Search conversations…"
        value={search}
        onChange={setSearch}
        className="my-3"
      />
      {shown.length === 0 && <p className="note px-3 py-2">No conversations found</p>}
      <ul aria-label="Conversations" className="grid grid-cols-1 gap-px">
        {shown.map((conversation) => (
          <li key={conversation.id} className="conversation">
            <button
              type="button"
              title={conversation.title}
              aria-current={conversation.id === activeId || undefined}
              onClick={() => choose(conversation)}
            >
              {conversation.title}
            </button>
            <button
              type="button"
              aria-label={`${conversation.pinned ? "Unpin" : "Pin"} ${conversation.title}`}
              aria-pressed={conversation.pinned}
              className="icon-button"
              onClick={() => desk.togglePin(conversation)}
            >
              <Pin size={17} className={clsx(conversation.pinned && "fill-current")} />
            </button>
            <button
              type="button"
              aria-label={`Delete ${conversation.title}`}
              className="icon-button"
              onClick={() => remove(conversation)}
            >
              <Trash2 size={17} />
            </button>
          </li>
        ))}
      </ul>
      {dialog}
    </>
  );
});
