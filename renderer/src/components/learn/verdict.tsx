import { Check, X } from "lucide-react";
import type { ReactNode } from "react";

/** Says whether an answer was right, with the explanation below. */
export function Verdict({ isRight, children }: { isRight: boolean; children: ReactNode }) {
  const Mark = isRight ? Check : X;
  return (
    <div>
      <p className={`lead flex items-center gap-2.5 ${isRight ? "text-success" : "text-destructive"}`}>
        <Mark size={22} />
        {isRight ? "Correct" : "Not quite"}
      </p>
      {children && <p className="mt-1">{children}</p>}
    </div>
  );
}
