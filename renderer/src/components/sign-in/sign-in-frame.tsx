import type { ReactNode } from "react";
import { AnswerSheet } from "~/components/onboarding/answer-sheet.tsx";
import { BrandFrame } from "~/components/onboarding/brand-frame.tsx";
import { TICK } from "~/lib/onboarding/features.ts";

/** The layout shared by all sign-in screens. */
export const SignInFrame = ({ children }: { children: ReactNode }) => (
  <BrandFrame
    pane={
      <>
        <AnswerSheet picture={TICK} />
        <div>
          <p className="lead mb-2 max-w-[24ch] text-[1.625rem]/8.5 text-balance">
            Your papers, notes and results stay on this computer.
          </p>
          <p>Sign in once. After that you can study with no connection.</p>
        </div>
      </>
    }
  >
    {children}
  </BrandFrame>
);
