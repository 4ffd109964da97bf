import type { Rule } from "../rules.ts";
import type { WrittenComment, WrittenPost } from "./community-schema.ts";
import { minutesOf } from "./minutes-of.ts";

/** Checks the comments on a post. */
export function threadRules(post: WrittenPost, mayWrite: (username: string) => boolean): Rule[] {
  const { kind, author, createdAt, comments } = post;
  const accepted = comments.filter((comment) => comment.accepted);
  return [
    [
      accepted.length > 1 || accepted.some((comment) => kind !== "question" || comment.author === author),
      "only a question can have an accepted answer: one, and not by its author",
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
    [minutesOf(createdAt) < minutesOf(askedAt), `${author}'s reply is older than what it replies to`],
    [Boolean(gone) === Boolean(body), `${author}'s comment needs either a body or "gone"`],
    ...replies.flatMap((reply): Rule[] => [
      [
        Boolean(reply.claimed || reply.accepted),
        `${reply.author}: only top-level comments can claim an option or be accepted`,
      ],
      ...replyRules(reply, createdAt, mayWrite),
    ]),
  ];
}
