import { Layers } from "lucide-react";
import { Row } from "~/components/page-kit.tsx";
import { counted } from "~/lib/counted.ts";
import { learningLive } from "~/lib/flags.ts";
import { getDownloadedSubjectSlugs } from "~/lib/home/downloaded-subjects.ts";
import { pathTo } from "~/lib/pages.ts";
import { stored } from "~/lib/stored.ts";
import { installedNameFor } from "~/lib/subjects/subject-names.ts";
import { useBestFlashcardReminder } from "~/lib/use-question-bank.ts";
import { useStored } from "~/lib/use-stored.ts";

/** Only while there are cards to review and a page to review them on. */
export function FlashcardReminderCard() {
  const stats = useStored(stored.userStats);
  const subjects = getDownloadedSubjectSlugs(stats, useStored(stored.contentVersions));
  const { data: reminder } = useBestFlashcardReminder(subjects);
  if (!reminder || !learningLive()) return null;
  const name = installedNameFor(reminder.subject) ?? reminder.subject;
  const minutes = Math.max(2, Math.round(reminder.due / 2));
  return (
    <Row
      icon={Layers}
      title={`Review ${name} flashcards`}
      subtitle={`${counted(reminder.due, "card")} due · ~${minutes} min`}
      href={pathTo("flashcards", { subject: name })}
    />
  );
}
