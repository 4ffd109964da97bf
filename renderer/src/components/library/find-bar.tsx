import { Search, X } from "lucide-react";
import { IconButton } from "~/components/icon-button.tsx";
import type { Find } from "~/lib/library/use-find-in-note.ts";
import { counted } from "~/lib/words/counted.ts";

export const FindBar = ({ find }: { find: Find }) => (
  <search className="find-bar">
    <Search size={18} />
    <input
      ref={find.field}
      type="text"
      aria-label="Find in this note"
      placeholder="Find in this note"
      value={find.query}
      onChange={(event) => find.search(event.target.value)}
      onKeyDown={({ key, shiftKey }) => key === "Enter" && find.step(shiftKey ? -1 : 1)}
    />
    <span role="status" className="note">
      {find.count !== null && counted(find.count, "match", "matches")}
    </span>
    <IconButton icon={X} label="Close find" onClick={find.close} />
  </search>
);
