import { Layers } from "lucide-react";
import { Row } from "~/components/page-kit.tsx";
import { learningLive } from "~/lib/flags.ts";
import { getDownloadedSubjectSlugs } from "~/lib/home/downloaded-subjects.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { installedNameFor } from "~/lib/subjects/subject-names.ts";
import { useBestFlashcardReminder } from "~/lib/use-question-bank.ts";
import { counted } from "~/lib/words/counted.ts";

/** Links to the flashcards that are due. Renders nothing if there are none or if the page is disabled. */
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
      subtitle={`${counted(reminder.due, "card")} waiting · ~${minutes} min`}
      href={pathTo("flashcards", { subject: name })}
    />
  );
}
