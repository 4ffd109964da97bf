import { type SchoolAssignment, schoolLife } from "#common/api/school-life.ts";
import { call } from "~/lib/api/call.ts";
import { apiErrorText } from "~/lib/api/error-text.ts";
import { askForText, say } from "../../../shared/components/ui/message-box.ts";
import { sessionProblem } from "../../../shared/services/end-session.ts";

/** Answers that could not be sent, by assignment, so that the student needn't write them again. */
const drafts = new Map<SchoolAssignment["id"], string>();

/** Asks for the student's answer and sends it. Returns true if it was sent. */
export async function handIn({ id, title }: SchoolAssignment) {
  const answer = await askForText(`Hand in "${title}"\n\nType your answer:`, drafts.get(id));
  const responseText = answer?.trim();
  if (!responseText) return false;
  drafts.set(id, responseText);
  try {
    const { late } = await call(schoolLife.handIn, { params: { id: String(id) }, body: { responseText } });
    drafts.delete(id);
    await say(
      late
        ? "Handed in — your teacher will see this was after the deadline."
        : "Handed in. Your teacher can see your work now.",
    );
    return true;
  } catch (failure) {
    const reason = `${apiErrorText(failure, "Could not hand in")}\n\nHanding work in needs an internet connection.`;
    await say(sessionProblem(failure) ?? reason);
    return false;
  }
}
