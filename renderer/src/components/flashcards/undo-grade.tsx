import { Undo2 } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Hint } from "~/components/tooltip.tsx";

export const UndoGrade = (props: { disabled?: boolean; onClick: () => void }) => (
  <Hint text="Undo the last grade (Backspace)">
    <Action kind="quiet" compact {...props}>
      <Undo2 size={18} />
      Undo
    </Action>
  </Hint>
);
