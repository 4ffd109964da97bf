import { useState } from "react";
import { stored } from "../storage/stored.ts";
import { useSubjectNames } from "./use-subject-names.ts";

/**
 * The subject that a study page works on: the one it prefers, else the one chosen last on any page.
 * Empty when the student has none. A later change of `preferred` does not choose again.
 */
export function useStudySubject(preferred?: string | null) {
  const subjects = useSubjectNames();
  const [subject, choose] = useState(() => firstOf(subjects, preferred));

  const setSubject = (name: string) => {
    choose(name);
    stored.selectedSubject.keep(name);
  };
  return { subjects, subject, setSubject };
}

function firstOf(subjects: string[], preferred?: string | null) {
  const wanted = [preferred, stored.selectedSubject.read()];
  return wanted.find((name) => name && subjects.includes(name)) ?? subjects[0] ?? "";
}
