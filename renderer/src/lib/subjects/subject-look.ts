import { DEFAULT_LOOK, SUBJECTS, type SubjectLook } from "#common/subjects.ts";

const looks = new Map(SUBJECTS.map(({ name, look }) => [name, look]));

/** The full look, sample topic included, which the most chosen subjects have; the others get the default one. */
export function subjectMeta(displayName: string): Required<SubjectLook> {
  const look = looks.get(displayName);
  return look?.border ? (look as Required<SubjectLook>) : DEFAULT_LOOK;
}

/** Icon and colours, which nearly every subject has. */
export function testSubjectMeta(displayName: string) {
  const { icon, light, accent } = looks.get(displayName) ?? DEFAULT_LOOK;
  return { icon, light, accent };
}
