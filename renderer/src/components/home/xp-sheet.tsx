import { grouped } from "#common/dates-and-numbers.ts";
import { Action } from "~/components/action.tsx";
import { Sheet } from "~/components/sheet.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

interface XpSheetProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  xp: number;
}

export const XpSheet = ({ xp, ...sheet }: XpSheetProps) => (
  <Sheet {...sheet} title="Your XP" description="XP is earned by finishing the tasks in your study plan.">
    <p className="figure py-3 text-primary">{grouped(xp)}</p>
    <p>
      XP is earned only by finishing tasks in your plan: a longer task earns more. It is never taken away.
    </p>
    <Action href={pathTo("plan")} className="mt-5 w-full">
      Open your plan
    </Action>
  </Sheet>
);
