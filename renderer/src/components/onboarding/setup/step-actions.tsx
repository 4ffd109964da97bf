import type { ReactNode } from "react";
import { Action } from "~/components/action.tsx";

/** The back button at the left, the button to continue at the right. */
export const StepActions = ({ onBack, children }: { onBack: () => void; children: ReactNode }) => (
  <div className="mt-6 flex justify-between">
    <Action kind="secondary" onClick={onBack}>
      Back
    </Action>
    {children}
  </div>
);
