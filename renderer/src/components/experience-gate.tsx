import type { PropsWithChildren, ReactNode } from "react";
import { Navigate } from "react-router";
import { type GateRule, gateAllows, useSessionFlags } from "~/lib/flags.ts";

/** Renders a route if the student's flags allow it, and redirects to the fallback otherwise. */
export function ExperienceGate({
  fallback,
  children,
  ...rule
}: PropsWithChildren<GateRule & { fallback: string }>) {
  return gateAllows(rule, useSessionFlags()) ? children : <Navigate to={fallback} replace />;
}

/** Renders the newer element if the student's flags allow it, and the older one otherwise. */
export function ExperienceSwitch({
  legacy,
  children,
  ...rule
}: PropsWithChildren<GateRule & { legacy: ReactNode }>) {
  return gateAllows(rule, useSessionFlags()) ? children : legacy;
}
