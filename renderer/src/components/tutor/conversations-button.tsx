import { List } from "lucide-react";
import { useState } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { Sheet } from "~/components/sheet.tsx";
import type { TutorDesk } from "~/lib/tutor/tutor-desk.ts";
import { ConversationList } from "./conversation-list.tsx";

/** Opens the list of conversations in a window that is too narrow to show it beside the chat. */
export function ConversationsButton({ desk }: { desk: TutorDesk }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <IconButton
        icon={List}
        label="Conversations"
        className="-mr-3 ml-auto lg:hidden"
        onClick={() => setOpen(true)}
      />
      <Sheet open={isOpen} onOpenChange={setOpen} title="Conversations">
        <ConversationList desk={desk} onChosen={() => setOpen(false)} />
      </Sheet>
    </>
  );
}
