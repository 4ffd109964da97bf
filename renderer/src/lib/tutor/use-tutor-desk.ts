import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { activeIn, openTutorDesk, setCurrentDesk, shownLength, type TutorDesk } from "./tutor-desk.ts";

/** The tutor page's state, for as long as the page is open. */
export function useTutorDesk(subject: string | null) {
  const [desk] = useState(() => openTutorDesk(subject));
  useEffect(() => setCurrentDesk(desk), [desk]);
  return desk;
}

/** Subscribes to the desk's state. */
export function useDeskState(desk: TutorDesk) {
  const state = useStore(desk);
  return { ...state, active: activeIn(state), length: shownLength(state) };
}
