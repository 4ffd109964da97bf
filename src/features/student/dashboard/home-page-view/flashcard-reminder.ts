import { DUE_CARDS } from "~/lib/flashcards/decks.ts";
import { mostDueCards } from "~/lib/flashcards/due-cards.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill } from "../../../../core/element.ts";
import { lpDownloadedSubjects } from "./learning-path.ts";
import { row } from "./lines.ts";

/** Hidden unless there are cards to review. */
export const flashcardReminder = el("section", { className: "section rows reminder", hidden: true });

export async function renderFlashcardReminder() {
  await db.init();
  const most = await mostDueCards(lpDownloadedSubjects());
  if (!most) return;
  const { subject, count } = most;
  const minutes = Math.max(2, Math.round(count * 0.5));
  fill(
    flashcardReminder,
    row(
      "layers",
      `Review ${subject} Flashcards`,
      `${counted(count, "card")} due · ~${minutes} min`,
      addressOf("flashcards", { subject, deck: DUE_CARDS }),
    ),
  );
  flashcardReminder.hidden = false;
}
