import { subjectIcon } from "~/components/subject-icon.ts";
import type { CatalogSubject } from "~/lib/subjects/catalog.ts";

/** A subject's icon in its colours; grey for subjects that aren't in the catalog. */
export function SubjectTile({ subject }: { subject?: CatalogSubject }) {
  const Icon = subjectIcon(subject?.icon);
  return (
    <span
      className="subject grid size-11 flex-none place-items-center rounded-control bg-subject-tint text-subject"
      style={{ "--subject": subject?.color, "--subject-light": subject?.bgLight }}
    >
      <Icon size={22} />
    </span>
  );
}
