import { messageOf } from "#common/failure.ts";
import { useConfirm } from "~/components/use-confirm.tsx";
import { invalidatePrepScore } from "~/lib/readiness/prep-score.ts";
import { forgetJob, installSubject } from "~/lib/subjects/install-jobs.ts";
import { isAlreadyHere, type ListedSubject, updateLosses } from "~/lib/subjects/subject-list.ts";
import {
  addInstalledSubjectName,
  forgetSubject,
  isChosenByOthers,
  removeInstalledSubjectName,
} from "~/lib/subjects/versions.ts";
import { tell } from "~/lib/tell.ts";
import { useContentRefresh, useRemoveSubjectContent } from "~/lib/use-question-bank.ts";

export type SubjectActions = Omit<ReturnType<typeof useSubjectActions>, "dialog">;

/** Actions for a subject's content: install, update and remove. `dialog` asks before removing anything. */
export function useSubjectActions() {
  const removeContent = useRemoveSubjectContent();
  const { confirm, dialog } = useConfirm();

  const reload = useContentRefresh();
  const refresh = () => {
    invalidatePrepScore();
    reload();
  };

  async function download(subject: ListedSubject) {
    const { slug, name } = subject;
    const losses = updateLosses(subject);
    if (losses.length > 0 && !(await confirm(updateQuestion(name, losses)))) return;
    await installSubject(slug, name, "server");
    refresh();
  }
  async function addShippedCopy({ slug, name }: ListedSubject) {
    await installSubject(slug, name, "bundle");
    refresh();
  }

  function addFromHere({ name }: ListedSubject) {
    try {
      addInstalledSubjectName(name);
    } catch (failure) {
      tell.error(`${name}: ${messageOf(failure)}`);
      return;
    }
    refresh();
    tell.success(`${name} added`);
  }

  return {
    dialog,
    download,
    addShippedCopy,
    add(subject: ListedSubject) {
      if (isAlreadyHere(subject)) return addFromHere(subject);
      return isDownload(subject) ? download(subject) : addShippedCopy(subject);
    },
    async remove({ slug, name }: ListedSubject) {
      try {
        const isShared = await isChosenByOthers(slug);
        if (!(await confirm(removalQuestion(name, isShared)))) return;
        if (isShared) removeInstalledSubjectName(name);
        else {
          await removeContent.mutateAsync(slug);
          forgetSubject(slug, name);
        }
      } catch (failure) {
        tell.error(`${name}: ${messageOf(failure)}`);
        return;
      }
      forgetJob(slug);
      refresh();
      tell.success(`${name} removed`);
    },
  };
}

/** True if adding the subject downloads it, because the server offers it and it isn't on this computer yet. */
export const isDownload = (subject: ListedSubject) =>
  !isAlreadyHere(subject) && Boolean(subject.catalog?.hasPackage && subject.catalog.downloadable);

const updateQuestion = (name: string, losses: string[]) => {
  const lost = losses.join(" and ");
  const kept = lost.includes("questions")
    ? "Your progress and your test history"
    : "Your questions, your progress and your test history";
  return {
    title: `Update ${name}?`,
    description: `The server's copy has no ${lost}. Updating replaces what you have on this computer, so those would be removed. ${kept} are not affected.`,
    confirmLabel: "Update anyway",
    destructive: true,
  };
};

const removalQuestion = (name: string, isShared: boolean) => ({
  title: `Remove ${name}?`,
  description: isShared
    ? "It leaves your list. Its questions, notes and flashcards stay on this computer for another student who has chosen it. Your test history and progress are kept, and you can add it again at any time."
    : "Its questions, notes and flashcards are deleted from this computer to free the space. Your test history and progress are kept, and you can download it again at any time.",
  confirmLabel: "Remove",
  destructive: true,
});
