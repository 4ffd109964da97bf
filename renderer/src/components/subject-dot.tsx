import { testSubjectMeta } from "~/lib/subjects/subject-look.ts";

/** For the style of an element with the class "subject": its subject's colours, in both themes. */
export function subjectColours(subject: string) {
  const { accent, light } = testSubjectMeta(subject);
  return { "--subject": accent, "--subject-light": light };
}

/** A subject's colour. It only decorates: the name stands beside it. */
export const SubjectDot = ({ subject }: { subject: string }) => (
  <i className="subject size-2.5 flex-none rounded-full bg-subject" style={subjectColours(subject)} />
);
