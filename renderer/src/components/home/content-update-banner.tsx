import { RefreshCw } from "lucide-react";
import { useEffect } from "react";
import { Link } from "~/components/link.tsx";
import { TitleOverNote } from "~/components/title-over-note.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { cachedSubjectCatalog, resolveName, resolveSlug } from "~/lib/subjects/catalog.ts";
import { checkContentUpdatesAtLaunch } from "~/lib/subjects/updates.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";

/** Shows which subjects have an update; renders nothing if there are none. */
export function ContentUpdateBanner() {
  const names = useUpdatedSubjects();
  if (names.length === 0) return null;
  return (
    <Link
      to={pathTo("subject-manager")}
      aria-label={`Updated questions are ready for ${names.join(", ")}. Open Subject Manager to update`}
      className="home-updates surface blue row text-accent-foreground"
    >
      <RefreshCw size={20} />
      <TitleOverNote
        title={`Updated questions for ${shortened(names)}`}
        note="Download the latest version to get every correction"
      />
      <span className="label">Update</span>
    </Link>
  );
}

/**
 * Returns the subjects already known to have updates, then the server's list. If the server can't be reached, the
 * first list stays.
 */
function useUpdatedSubjects() {
  const slugs = useStored(stored.contentUpdatesPending);
  const names = useSubjectNames();
  useEffect(() => void checkContentUpdatesAtLaunch().catch(() => {}), []);
  if (slugs.length === 0) return [];
  const { subjects } = cachedSubjectCatalog();
  // The stored list belongs to the computer and may contain subjects of other students.
  const own = names.map((name) => resolveSlug(name, subjects));
  return slugs.filter((slug) => own.includes(slug)).map((slug) => resolveName(slug, subjects));
}

const shortened = (names: string[]) =>
  names.length < 3 ? names.join(" and ") : `${names.slice(0, 2).join(", ")} +${names.length - 2}`;
