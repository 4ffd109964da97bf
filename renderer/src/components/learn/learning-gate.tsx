import type { PropsWithChildren } from "react";
import { Navigate, useLocation } from "react-router";
import { gateAllows, useSessionFlags } from "~/lib/flags.ts";
import { newHomeFor } from "~/lib/learn/learn-href.ts";
import { useLearningLive } from "~/lib/use-live-features.ts";
import { LearningComingSoon } from "./learning-coming-soon.tsx";

/**
 * Wraps all older learn pages: shows the page, redirects to its counterpart in the new learn area, or says "coming
 * soon", depending on the flags.
 */
export function LearningGate({ children }: PropsWithChildren) {
  const isLive = useLearningLive();
  const flags = useSessionFlags();
  const { pathname } = useLocation();
  if (isLive) return children;

  const isCover = pathname.replace(/\/+$/, "") === "/learn";
  const hasNewHome =
    gateAllows({ flag: "learn_v2_enabled" }, flags) ||
    (pathname.startsWith("/explainer") && gateAllows({ flag: "learn_hub_v2_enabled" }, flags));
  if (hasNewHome && !isCover) return <Navigate to={newHomeFor(pathname)} replace />;
  return <LearningComingSoon />;
}
