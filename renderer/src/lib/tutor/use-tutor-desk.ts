import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { activeIn, openTutorDesk, shownLength, sitDownAt, type TutorDesk } from "./tutor-desk.ts";

/** The student's conversations, for as long as the screen is there. */
export function useTutorDesk(subject: string | null) {
  const [desk] = useState(() => openTutorDesk(subject));
  useEffect(() => sitDownAt(desk), [desk]);
  return desk;
}

/** What lies on the desk now. */
export function useDeskState(desk: TutorDesk) {
  const state = useStore(desk);
  return { ...state, active: activeIn(state), length: shownLength(state) };
}
