import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { activeIn, openTutorDesk, sitDownAt } from "./tutor-desk.ts";

/** The student's conversations for as long as the screen is there, and what can be done with them. */
export function useTutorDesk(subject: string | null) {
  const [desk] = useState(() => openTutorDesk(subject));
  useEffect(() => sitDownAt(desk), [desk]);
  const state = useStore(desk);
  return { ...desk, ...state, active: activeIn(state) };
}
