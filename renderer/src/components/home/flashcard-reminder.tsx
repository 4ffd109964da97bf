import { Layers } from "lucide-react";
import { Row } from "~/components/page-kit.tsx";
import { learningLive } from "~/lib/flags.ts";
import { reviewMinutes } from "~/lib/flashcards/due-cards.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import { useFlashcardsDueList } from "~/lib/use-question-bank.ts";
import { counted } from "~/lib/words/counted.ts";

/** Links to the flashcards that are due. Renders nothing if there are none or if the page is disabled. */
export function FlashcardReminderCard() {
  const { data: [most] = [] } = useFlashcardsDueList(useSubjectNames());
  if (!most || !learningLive()) return null;
  const { subject, due } = most;
  return (
    <Row
      icon={Layers}
      title={`Review ${subject} flashcards`}
      subtitle={`${counted(due, "card")} waiting · ~${reviewMinutes(due)} min`}
      href={pathTo("flashcards", { subject })}
    />
  );
}
