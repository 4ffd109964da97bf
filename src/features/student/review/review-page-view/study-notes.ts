import { studyHelp } from "#common/api/study-help.ts";
import { flattenResultQuestions, type TestResult } from "~/lib/practice/results.ts";
import { isAnswerCorrect } from "~/lib/practice/stored-question.ts";
import { el } from "../../../../core/element.ts";
import { replyText } from "../../../../core/rich-text.ts";
import { dialog } from "../../../../shared/components/ui/dialog.ts";
import { aiPost, plainText, showReply } from "./ai-reply.ts";

const WORDS = {
  thinking: "Analysing your answers and writing notes…",
  failed: "Couldn't generate notes",
  again: "Try Again",
};

/** Returns a function that opens AI notes on the missed questions. It generates them unless it has them already. */
export function studyNotes(result: TestResult) {
  const notes = el("div", { className: "notes" });
  let box: HTMLDialogElement | undefined;
  /** False again after a failure. */
  let isRequested = false;
  return () => {
    box ??= begin();
    if (!isRequested) void generate();
    box.showModal();
  };

  function begin() {
    const opened = dialog("AI Study Notes", "Personalised from your weak spots", notes);
    opened.classList.add("wide");
    // Allows Escape, because this dialog has no input that could be lost.
    opened.onkeydown = null;
    return opened;
  }

  async function generate() {
    isRequested = true;
    isRequested = await showReply(notes, WORDS, () => notesOn(result), generate);
  }
}

async function notesOn(result: TestResult) {
  const missed = flattenResultQuestions(result).filter(({ q }) => !isAnswerCorrect(q));
  const { notes } = await aiPost(studyHelp.notes, {
    subjects: [...new Set(result.subjects.map(({ name }) => name))],
    wrongItems: missed.map(({ subName, q }) => ({
      questionText: plainText(q.text).slice(0, 240),
      subject: subName,
      correctAnswer: (q.correctAnswer ?? "").toUpperCase(),
      explanation: plainText(q.explanation).slice(0, 160),
    })),
  });
  return replyText(notes || "No notes generated.");
}
