import { useMutation } from "@tanstack/react-query";
import { flashcards } from "#common/api/flashcards.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { tell } from "../tell.ts";
import { useInsertGeneratedFlashcards } from "../use-question-bank.ts";

const CARDS_AT_ONCE = 10;

/** Requests generated cards from the server and stores them. */
export function useGeneratedCards(subject: string, onGenerated: () => void) {
  const insert = useInsertGeneratedFlashcards();
  const { mutate, isPending } = useMutation({
    mutationFn: async (subject: string) => {
      const answer = await call(flashcards.generate, { body: { subject, count: CARDS_AT_ONCE } });
      const cards = answer.flashcards;
      if (!answer.success || cards.length === 0) throw new Error(answer.error || "No cards returned");
      await insert.mutateAsync({ subject, cards });
      return cards.length;
    },
    onSuccess(count, subject) {
      tell.success(`Generated ${count} flashcards for ${subject}.`);
      onGenerated();
    },
    onError: (error) =>
      tell.error(
        error instanceof ApiError ? error.message : `Could not generate flashcards: ${error.message}`,
      ),
  });
  return { generate: () => mutate(subject), isGenerating: isPending };
}
