import type { ReactNode } from "react";
import { AnswerSheet, TICK } from "../onboarding/answer-sheet.tsx";
import { BrandFrame } from "../onboarding/brand-frame.tsx";

/** What the ways to sign in have in common. */
export const SignInFrame = ({ children }: { children: ReactNode }) => (
  <BrandFrame
    pane={
      <>
        <AnswerSheet picture={TICK} />
        <div>
          <h2 className="mb-2 max-w-[24ch] font-display text-[1.625rem]/8.5 font-semibold text-balance">
            Your papers, notes and results stay on this computer.
          </h2>
          <p>Sign in once. After that you can study with no connection.</p>
        </div>
      </>
    }
  >
    {children}
  </BrandFrame>
);
