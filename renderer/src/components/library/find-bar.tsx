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
      onChange={(event) => find.setQuery(event.target.value)}
    />
    <span role="status" className="note">
      {find.count !== null && counted(find.count, "match", "matches")}
    </span>
    <IconButton icon={X} label="Close find" onClick={find.close} />
  </search>
);
