import type { PropsWithChildren, ReactNode } from "react";
import { Navigate } from "react-router";
import { type GateRule, gateAllows, useSessionFlags } from "~/lib/flags.ts";

/** A route for students whose flags allow it; all others are sent to the fallback. */
export function ExperienceGate({
  fallback,
  children,
  ...rule
}: PropsWithChildren<GateRule & { fallback: string }>) {
  return gateAllows(rule, useSessionFlags()) ? children : <Navigate to={fallback} replace />;
}

/** The newer element where the flags allow it, else the one that it follows. */
export function ExperienceSwitch({
  legacy,
  children,
  ...rule
}: PropsWithChildren<GateRule & { legacy: ReactNode }>) {
  return gateAllows(rule, useSessionFlags()) ? children : legacy;
}
