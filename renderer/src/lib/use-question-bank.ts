import { keepPreviousData, useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { progressAfter } from "#common/leitner.ts";
import type { FlashcardProgressSnapshot, FlashcardRow } from "#common/records.ts";
import type { VazuzevuBridge } from "../../../main/contract.ts";
import { bridge, requireBridge } from "./bridge.ts";
import { dueBySubject } from "./flashcards/due-cards.ts";

/*
 * The question bank as React sees it: each hook is one read or one write of the bridge. Pages that ask for
 * the same share one answer. A hook whose subject or id is not known yet waits for it.
 */

type Query = VazuzevuBridge["query"];
type Mutation = VazuzevuBridge["mutation"];
type Maybe<T> = T | null | undefined;
type Subject = Maybe<string>;
type PaperOptions = Parameters<Query["getPaperQuestions"]>[1];
type TheoryOptions = Parameters<Query["getTheoryQuestions"]>[1];

export const useInstalledSubjects = () =>
  useRead(["installed-subjects"], true, (query) => query.listInstalledSubjects());

/** What the bank holds of each subject; nothing for one that cannot be read. */
export const useSubjectContentCounts = (subjects: string[]) =>
  useRead(
    ["subject-content-counts", subjects],
    subjects.length > 0,
    (query) => countsBySubject(query, subjects),
    // A subject that comes or goes leaves the others' counts as they are.
    { placeholderData: keepPreviousData },
  );

export const useSubjectCatalog = (subject: Subject) =>
  useRead(["subject-catalog", subject], subject, (query, known) => query.getSubjectCatalog(known));

export const useAvailableYears = (subject: Subject) =>
  useRead(["available-years", subject], subject, (query, known) => query.getAvailableYears(known));

/** Every new use deals another set; the last one is shown until it is there. */
export const usePracticeQuestions = (
  subject: Subject,
  year?: Maybe<string | number>,
  limit?: Maybe<number>,
) =>
  useRead(
    ["practice-questions", subject, year, limit],
    subject,
    (query, known) => query.getPracticeQuestions(known, year, limit),
    { staleTime: 0 },
  );

/** Practice on one skill of the syllabus. */
export const useTopicQuestions = (subject: Subject, skillId: Maybe<string>, limit = 20) =>
  useRead(
    ["topic-questions", subject, skillId, limit],
    subject && skillId ? { subject, skillId } : null,
    (query, known) => query.getTopicQuestions(known.subject, known.skillId, limit),
    { staleTime: 0 },
  );

/** The topics of a subject's syllabus; none while they are kept from students. */
export const useSkillUniverse = (subject: Subject) =>
  useRead(["skill-universe", subject], subject, (query, known) => query.getSkillUniverse(known));

/** The topics that hold enough questions for a test. */
export const useTopicTags = (subject: Subject) =>
  useRead(["topic-tags", subject], subject, (query, known) => query.getTopicTags(known), { staleTime: 0 });

export const useQuestionSearch = (subject: Subject, text: Maybe<string>, limit: number) =>
  useRead(
    ["question-search", subject, text, limit],
    subject && text ? { subject, text } : null,
    (query, known) => query.searchQuestions(known.subject, known.text, limit),
    { staleTime: 0 },
  );

export const usePaperCatalogRows = (subject: Subject) =>
  useRead(["paper-catalog", subject], subject, (query, known) => query.getPaperCatalogRows(known));

export const usePaperQuestions = (subject: Subject, options: Maybe<PaperOptions>) =>
  useRead(
    ["paper-questions", subject, options?.examBody, options?.year, options?.paper],
    subject && options ? { subject, options } : null,
    (query, known) => query.getPaperQuestions(known.subject, known.options),
  );

export const useTheoryYears = (subject: Subject) =>
  useRead(["theory-years", subject], subject, (query, known) => query.getTheoryYears(known));

export const useTheoryQuestions = (subject: Subject, options?: TheoryOptions) =>
  useRead(
    ["theory-questions", subject, options?.examType, options?.year, options?.topic, options?.limit],
    subject,
    (query, known) => query.getTheoryQuestions(known, options ?? null),
  );

export const useSyllabus = (subject: Subject, examBody?: Maybe<string>) =>
  useRead(["syllabus", subject, examBody], subject, (query, known) => query.getSyllabus(known, examBody));

export const useLibraryItems = (subject: Subject, kind: "note" | "video") =>
  useRead(["library-items", subject, kind], subject, (query, known) => query.listLibraryItems(known, kind));

export const useLibraryItem = (id: Maybe<string>) =>
  useRead(["library-item", id], id, (query, known) => query.getLibraryItem(known));

export const useFlashcardDecks = (subject: Subject) =>
  useRead(["flashcard-decks", subject], subject, (query, known) => query.listFlashcardDecks(known));

export const useFlashcardBoxCounts = (subject: Subject) =>
  useRead(["flashcard-box-counts", subject], subject, (query, known) => query.getFlashcardBoxCounts(known));

/** Without a deck, the cards of every deck. */
export const useFlashcardsBySubject = (subject: Subject, deckId: string | null = null) =>
  useRead(["flashcards-by-subject", subject, deckId], subject, (query, known) =>
    query.listFlashcardsBySubject(known, deckId),
  );

/** The subjects with cards to review, most cards first. */
export const useFlashcardsDueList = (subjects: string[]) =>
  useRead(["flashcards-due-list", subjects], subjects.length > 0, () => dueBySubject(subjects));

/** The subject that has most cards to review, or null. */
export const useBestFlashcardReminder = (subjects: string[]) =>
  useRead(["best-flashcard-reminder", subjects], subjects.length > 0, async () => {
    const [most = null] = await dueBySubject(subjects);
    return most;
  });

/** What changes when a card moves to another box, apart from the lists that hold the card itself. */
const CARD_COUNTS = [
  "flashcard-box-counts",
  "flashcard-decks",
  "flashcards-due-list",
  "best-flashcard-reminder",
];

export const useUpdateFlashcardProgress = () => {
  const showWhile = useShownProgress();
  return useWrite(
    (mutation, { flashcardId, box }: { flashcardId: string; box: number }) =>
      showWhile(
        mutation.updateFlashcardProgress(flashcardId, box),
        flashcardId,
        progressAfter(box, new Date()),
      ),
    CARD_COUNTS,
  );
};

/** Puts a card back to where it was before its last grade. */
export const useRestoreFlashcardProgress = () => {
  const showWhile = useShownProgress();
  return useWrite(
    (mutation, { flashcardId, before }: { flashcardId: string; before: FlashcardProgressSnapshot }) =>
      showWhile(mutation.restoreFlashcardProgress(flashcardId, before), flashcardId, {
        ...before,
        box: before.box ?? 1,
      }),
    CARD_COUNTS,
  );
};

/**
 * Every list that has been read shows at once where a card stands now. Reading thousands of cards again after
 * each grade would take longer than the student does; only a refused write is worth it.
 */
function useShownProgress() {
  const cache = useQueryClient();
  const lists = { queryKey: ["flashcards-by-subject"] };
  return <Answer>(
    writing: Promise<Answer>,
    id: string,
    progress: Pick<FlashcardRow, "box" | "lastReviewed" | "nextReview">,
  ) => {
    cache.setQueriesData<FlashcardRow[]>(lists, (rows) =>
      rows?.some((row) => row.id === id)
        ? rows.map((row) => (row.id === id ? { ...row, ...progress } : row))
        : rows,
    );
    writing.catch(() => cache.invalidateQueries(lists));
    return writing;
  };
}

interface GeneratedCards {
  subject: string;
  cards: Parameters<Mutation["insertGeneratedFlashcards"]>[1];
}

export const useInsertGeneratedFlashcards = () =>
  useWrite(
    (mutation, { subject, cards }: GeneratedCards) => mutation.insertGeneratedFlashcards(subject, cards),
    ["flashcard-decks", "flashcards-by-subject", "flashcard-box-counts"],
  );

export const useRemoveSubjectContent = () =>
  useWrite(
    (mutation, slug: string) => mutation.removeSubjectContent(slug),
    ["installed-subjects", "flashcard-decks", "syllabus"],
  );

async function countsBySubject(query: Query, subjects: string[]) {
  const counts = subjects.map(async (subject) => {
    const count = await query.getSubjectContentCounts(subject).catch(() => undefined);
    return [subject, count] as const;
  });
  return Object.fromEntries(await Promise.all(counts));
}

function useRead<Needed, Answer>(
  queryKey: unknown[],
  needed: Needed,
  read: (query: Query, needed: NonNullable<Needed>) => Promise<Answer>,
  options: { staleTime?: number; placeholderData?: typeof keepPreviousData } = {},
) {
  return useQuery({
    queryKey,
    queryFn: () => read(requireBridge().query, needed as NonNullable<Needed>),
    enabled: Boolean(bridge()?.query && needed),
    ...options,
  });
}

/** After the write, everything read under the outdated names is read again. */
function useWrite<Given, Answer>(
  write: (mutation: Mutation, given: Given) => Promise<Answer>,
  outdated: string[],
) {
  const cache = useQueryClient();
  return useMutation({
    mutationFn: async (given: Given) => write(requireBridge().mutation, given),
    onSuccess: () => {
      for (const name of outdated) void cache.invalidateQueries({ queryKey: [name] });
    },
  });
}
