import { DEFAULT_LOOK, SUBJECTS, type SubjectLook } from "#common/subjects.ts";

const looks = new Map(SUBJECTS.map(({ name, look }) => [name, look]));

/** Returns all look properties; those without a value have defaults. */
export function subjectMeta(displayName: string): Required<SubjectLook> {
  const look = looks.get(displayName);
  return look?.border ? (look as Required<SubjectLook>) : DEFAULT_LOOK;
}

/** Returns icon and colours only. */
export function testSubjectMeta(displayName: string) {
  const { icon, light, accent } = looks.get(displayName) ?? DEFAULT_LOOK;
  return { icon, light, accent };
}
