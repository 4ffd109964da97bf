import { randomUUID } from "node:crypto";
import { circleQuestions as endpoints } from "#common/api/community.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";
import { type Circle, found, type Viewer } from "./circle.ts";
import { notify } from "./notify.ts";
import { newComment, newPost } from "./posts.ts";
import { questionFor, subjectNameOf } from "./views.ts";

/** Past questions that students answer and explain together. */
export function questions(circle: Circle) {
  const seenBy = (viewer: Viewer, id: string) =>
    found(questionFor(viewer, circle, found(circle.questions.get(id))) ?? undefined);

  return routesFor(endpoints, {
    read: ({ params, context }) => ({ question: seenBy(circle.viewer(context), params.id) }),
    answer({ params: { id }, body: { choice }, context }) {
      const viewer = circle.viewer(context);
      const { options, mine } = seenBy(viewer, id);
      if (!options.some(({ key }) => key === choice))
        throw httpError(400, { error: "There is no such option." });
      // Only the first answer counts.
      if (!mine) {
        const asked = found(circle.questions.get(id));
        const split = { ...asked.split, [choice]: (asked.split[choice] ?? 0) + 1 };
        circle.questions.put(id, { ...asked, split });
        viewer.standing.answers[id] = choice;
        viewer.save();
      }
      return { qotd: seenBy(viewer, id) };
    },
    /** The first explanation creates the thread. */
    explain({ params: { id }, body: { body, claimed }, context }) {
      const viewer = circle.viewer(context);
      viewer.requireMember();
      const { postId, text } = seenBy(viewer, id);
      const { subject } = found(circle.questions.get(id));
      const thread = postId ?? randomUUID();
      if (!postId) {
        circle.posts.put(thread, {
          ...newPost(thread, viewer),
          kind: "past_question",
          hub: subject,
          question: id,
          title: text.replace(/<[^>]+>/g, " ").trim() || subjectNameOf(subject),
        });
      }
      const comment = newComment(viewer, thread, body);
      circle.comments.put(comment.id, { ...comment, claimed });
      notify(circle, viewer, found(circle.posts.get(thread)), comment);
    },
  });
}
