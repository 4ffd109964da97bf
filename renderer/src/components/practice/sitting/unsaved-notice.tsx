import { TriangleAlert } from "lucide-react";
import type { ReactNode } from "react";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { usePlayer } from "./use-player.ts";

/** Shown while the latest answers couldn't be stored. */
export function UnsavedNotice({ player, children }: { player: Player; children: ReactNode }) {
  const isUnsaved = usePlayer(player, (state) => state.isUnsaved);
  if (!isUnsaved) return null;
  return (
    <p role="alert" className="label flex items-center gap-3 bg-warning-soft px-5 py-2.5 text-warning">
      <TriangleAlert size={18} />
      {children}
    </p>
  );
}
