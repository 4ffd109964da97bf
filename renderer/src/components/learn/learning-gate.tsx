import type { PropsWithChildren } from "react";
import { Navigate, useLocation } from "react-router";
import { gateAllows, useSessionFlags } from "~/lib/flags.ts";
import { newHomeFor } from "~/lib/learn/learn-href.ts";
import { useLearningLive } from "~/lib/use-live-features.ts";
import { LearningComingSoon } from "./learning-coming-soon.tsx";

/** Round every older learn page: what it shows, its counterpart in the newer learn area, or neither yet. */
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
