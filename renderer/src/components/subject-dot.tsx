import type { CSSProperties } from "react";
import { testSubjectMeta } from "~/lib/tests/subject-look.ts";

/** A subject's colour. It only decorates: the name stands beside it. */
export function SubjectDot({ subject }: { subject: string }) {
  const { accent, light } = testSubjectMeta(subject);
  const colours = { "--subject": accent, "--subject-light": light } as CSSProperties;
  return <i className="subject size-2.5 flex-none rounded-full bg-subject" style={colours} />;
}
