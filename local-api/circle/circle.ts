import type { Context } from "hono";
import { NOT_JOINED } from "#common/api/community.ts";
import { DAY_MS } from "#common/calendar-days.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { STUDENT } from "../seed.ts";
import type { Asked, Block, Comment, Hub, Invitation, Member, Post, Standing } from "./records.ts";
import { writtenBlocks, writtenCircle, writtenStanding } from "./written-circle.ts";

export type Circle = ReturnType<typeof openCircle>;
export type Viewer = ReturnType<Circle["viewer"]>;

/** The community's data, and the student who is looking at it. */
export function openCircle({ store, sessions, content, switches, isTrial }: Backend) {
  const circle = {
    people: store.collection<Member>("circle-people"),
    hubs: store.collection<Hub>("circle-hubs"),
    invitations: store.collection<Invitation>("circle-invitations"),
    questions: store.collection<Asked>("circle-questions"),
    posts: store.collection<Post>("circle-posts"),
    comments: store.collection<Comment>("circle-comments"),
    blocks: store.collection<Block>("circle-blocks"),
    facts: store.collection<number>("circle-facts"),
  };

  /** Creates the community of `content/world` on the first call. */
  function settle() {
    if (circle.facts.get("startedAt")) return;
    const startedAt = Date.now();
    const { people, hubs, invitations, questions, posts, comments, practisedToday } =
      writtenCircle(startedAt);
    for (const person of people) circle.people.put(person.id, person);
    for (const hub of hubs) circle.hubs.put(hub.slug, hub);
    for (const invitation of invitations) circle.invitations.put(invitation.code, invitation);
    for (const question of questions) circle.questions.put(question.id, question);
    for (const post of posts) circle.posts.put(post.id, post);
    for (const comment of comments) circle.comments.put(comment.id, comment);
    for (const block of writtenBlocks()) circle.blocks.put(`${block.by} ${block.whom}`, block);
    // A trial's server only knows the students of its own computer.
    circle.facts.put("practisedToday", isTrial ? 0 : practisedToday);
    circle.facts.put("startedAt", startedAt);
  }

  return {
    ...circle,
    content,
    switches,

    /** Newest first, like all lists of the community. */
    newestPosts: () => circle.posts.all().sort((one, other) => other.createdAt.localeCompare(one.createdAt)),

    repliesTo: (post: string) => circle.comments.all().filter((comment) => comment.post === post),

    questionOfTheDay() {
      const all = circle.questions.all();
      const days = Math.floor((Date.now() - (circle.facts.get("startedAt") ?? 0)) / DAY_MS);
      // The list starts with today's question and goes back in time; after its end it repeats.
      return all.at(-days % all.length);
    },

    viewer(context: Context) {
      settle();
      const account = sessions.account(context);
      const standings = store.collection<Standing>("circle-standing", account.id);
      const standing =
        standings.get("own") ?? (account.email === STUDENT.email ? writtenStanding() : NEWCOMER());
      const hasJoined = standing.member !== null && switches.joined === "yes";
      // A student who hasn't joined can still block others, and needs an id for that.
      const self = standing.member ?? account.id;
      const unseen = circle.blocks
        .all()
        .flatMap(({ by, whom }) => (by === self ? [whom] : whom === self ? [by] : []));
      return {
        account,
        standing,
        self,
        hasJoined,
        save: () => standings.put("own", standing),
        /** Throws unless the student has joined. */
        requireMember() {
          if (!hasJoined) throw httpError(403, { code: NOT_JOINED, error: "Join Circle first." });
        },
        isUnseen: (member: string) => unseen.includes(member),
        canSee: ({ author, hub, hidden, forFollowers }: Post) =>
          !unseen.includes(author) &&
          (!hidden || author === self) &&
          (!forFollowers || author === self || standing.follows.includes(author)) &&
          (!circle.hubs.get(hub)?.private || standing.hubs.includes(hub)),
      };
    },
  };
}

const NEWCOMER = (): Standing => ({
  member: null,
  birthYear: null,
  hubs: [],
  follows: [],
  votes: [],
  saved: [],
  polls: {},
  answers: {},
  prefs: {
    milestones: "ask",
    audience: "everyone",
    pushReplies: true,
    pushQotd: true,
    pushCelebrations: true,
  },
});

/** Returns the list with or without the entry. Idempotent. */
export const withEntry = (entries: string[], entry: string, isIn: boolean) => [
  ...entries.filter((other) => other !== entry),
  ...(isIn ? [entry] : []),
];

export function found<Value>(value: Value | undefined, error?: string) {
  if (value === undefined) throw httpError(404, { error });
  return value;
}
