import type { Rule } from "../rules.ts";
import type { WrittenComment, WrittenPost } from "./community-form.ts";
import { minutesOf } from "./minutes-of.ts";

/** What must hold of the answers to a post. */
export function threadRules(post: WrittenPost, mayWrite: (username: string) => boolean): Rule[] {
  const { kind, author, createdAt, comments } = post;
  const accepted = comments.filter((comment) => comment.accepted);
  return [
    [
      accepted.length > 1 || accepted.some((comment) => kind !== "question" || comment.author === author),
      "one answer by somebody else can be accepted, on a question",
    ],
    ...comments.flatMap((comment): Rule[] => [
      [
        (kind === "past_question") !== Boolean(comment.claimed),
        `${comment.author}: an explanation of a past question, and nothing else, claims an option`,
      ],
      ...replyRules(comment, createdAt, mayWrite),
    ]),
  ];
}

function replyRules(
  comment: WrittenComment,
  askedAt: string,
  mayWrite: (username: string) => boolean,
): Rule[] {
  const { author, createdAt, gone, body, replies = [] } = comment;
  return [
    [!mayWrite(author), `${author} can't write here`],
    [minutesOf(createdAt) < minutesOf(askedAt), `${author} answers what was not written yet`],
    [Boolean(gone) === Boolean(body), `what ${author} wrote is there, or gone`],
    ...replies.flatMap((reply): Rule[] => [
      [Boolean(reply.claimed || reply.accepted), `${reply.author}: only first answers claim or are accepted`],
      ...replyRules(reply, createdAt, mayWrite),
    ]),
  ];
}
