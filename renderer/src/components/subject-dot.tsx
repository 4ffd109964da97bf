import { testSubjectMeta } from "~/lib/subjects/subject-look.ts";

/** Returns the CSS variables with a subject's colours in both themes, for an element with the class "subject". */
export function subjectColours(subject: string) {
  const { accent, light } = testSubjectMeta(subject);
  return { "--subject": accent, "--subject-light": light };
}

/** A dot in the subject's colour. Purely decorative: the subject's name is always beside it. */
export const SubjectDot = ({ subject }: { subject: string }) => (
  <i className="subject size-2.5 flex-none rounded-full bg-subject" style={subjectColours(subject)} />
);
