import { useState } from "react";
import { stored } from "../storage/stored.ts";
import { useSubjectNames } from "./use-subject-names.ts";

/**
 * The subject of a study page: `preferred`, or else the one that was last selected on any page. Empty if the student
 * has none. Later changes of `preferred` are ignored.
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
