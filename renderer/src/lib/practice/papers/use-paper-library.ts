import { useState } from "react";
import { toSlug } from "#common/slugs.ts";
import { stored } from "~/lib/stored.ts";
import { displaySubjectName } from "~/lib/subjects/subject-name.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import { useInstalledSubjects, usePaperCatalogRows } from "~/lib/use-question-bank.ts";
import { buildPaperCatalog, type PaperCatalogYear } from "./paper-catalog.ts";

/** What another page asks the library to show; each may be missing. */
export interface PaperRequest {
  subject?: string | null;
  /** In lower case. */
  exam?: string | null;
  year?: string | null;
}

/**
 * The papers on this computer, and the student's way through them: a subject, an exam body, a year, one of
 * its papers. What was chosen and is no longer there makes way for the first there is.
 */
export function usePaperLibrary(request: PaperRequest) {
  const installed = useInstalledSubjects();
  const ownNames = useSubjectNames();
  const [chosen, choose] = useState({
    subject: request.subject || stored.selectedSubject.read(),
    exam: request.exam || stored.selectedExamBody.read(),
    year: request.year ?? "",
  });
  const [openPaper, setOpenPaper] = useState<string | null>(null);

  const subjects = (installed.data ?? [])
    .map((slug) => displaySubjectName(slug, ownNames))
    .sort((one, other) => one.localeCompare(other));
  const subject = subjects.find((name) => toSlug(name) === toSlug(chosen.subject)) ?? subjects[0] ?? null;
  const rows = usePaperCatalogRows(subject);
  const catalog = buildPaperCatalog(rows.data ?? []);
  const body = catalog.find(({ examBody }) => examBody === chosen.exam) ?? catalog[0];

  return {
    isLoading: installed.isLoading,
    subjects,
    subject,
    rows,
    catalog,
    body,
    year: body?.years.find(({ year }) => year === chosen.year),
    /** The key of the objective paper whose ways to sit it are shown. */
    openPaper,
    setOpenPaper,
    pickSubject(name: string) {
      choose({ subject: name, exam: "", year: "" });
      setOpenPaper(null);
      stored.selectedSubject.keep(name);
    },
    pickExam(exam: string) {
      choose({ ...chosen, exam, year: "" });
      setOpenPaper(null);
      stored.selectedExamBody.keep(exam);
    },
    pickYear({ year, entries }: PaperCatalogYear) {
      choose({ ...chosen, year });
      const [only, ...others] = entries;
      setOpenPaper(only?.kind === "objective" && others.length === 0 ? only.key : null);
    },
  };
}

export type PaperLibraryState = ReturnType<typeof usePaperLibrary>;
