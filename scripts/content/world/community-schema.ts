import * as z from "zod";
import { flag, past, slug, text, time, whole } from "./world-values.ts";

const username = z.string().regex(/^\w{3,20}$/, "must be 3 to 20 letters, digits or underscores");
const option = z.enum(["a", "b", "c", "d", "e"]);
/** The vote of Amara, the local API's test student. */
const myVote = z.literal([0, 1]).nullish();

const person = z.strictObject({
  username,
  name: text(40),
  official: flag,
  age: z.number().min(15).max(19).optional(),
  exam: z.enum(["JAMB", "WAEC", "NECO", "POST-UTME"]).nullish(),
  examAt: time.nullish(),
  bio: text(160).nullish(),
  followers: whole,
  following: whole,
  helped: whole,
  standing: z.array(z.strictObject({ level: z.enum(["trusted", "helper"]), subject: z.string() })).optional(),
  followedByStudent: flag,
  blockedByStudent: flag,
});

const hub = z.strictObject({
  slug,
  name: text(60),
  description: text(300, 0),
  category: z.enum(["Exam", "Subject", "General"]),
  members: whole,
  joined: z.boolean(),
});

const group = z.strictObject({
  slug,
  name: text(60),
  description: text(300, 0),
  members: z.array(username).max(30),
  invitations: z.array(z.strictObject({ code: z.string().regex(/^[A-Z0-9]{8}$/), expires: time })),
});

const comment = z.strictObject({
  author: username,
  createdAt: past,
  score: whole,
  myVote,
  body: text().nullish(),
  gone: z.enum(["removed", "deleted"]).nullish(),
  accepted: flag,
  /** Under a past question: the option that the explanation argues for. */
  claimed: option.nullish(),
  get replies() {
    return z.array(comment).optional();
  },
});

const post = z.strictObject({
  id: slug,
  kind: z.enum(["discussion", "question", "past_question", "resource", "poll", "win"]),
  hub: slug,
  author: username,
  createdAt: past,
  title: text(300, 3).nullish(),
  body: text(10_000, 0).nullish(),
  score: whole,
  myVote,
  saved: flag,
  hidden: flag,
  question: z.string().nullish(),
  zorby: text().nullish(),
  poll: z
    .strictObject({
      options: z
        .array(z.strictObject({ label: text(80), votes: whole }))
        .min(2)
        .max(6),
      choice: whole.nullable(),
    })
    .nullish(),
  milestone: z
    .strictObject({
      type: z.enum([
        "first_paper",
        "questions",
        "personal_best",
        "paper_done",
        "mock_done",
        "streak",
        "first_explanation",
        "best_explanation",
        "helped",
      ]),
      n: whole.nullish(),
      subject: z.string().nullish(),
      paper: text(80).nullish(),
      score: whole.nullish(),
    })
    .nullish(),
  comments: z.array(comment),
});

export const communitySchema = z.strictObject({
  practisedToday: whole,
  prefs: z.record(z.string(), z.union([z.string(), z.boolean()])),
  people: z.array(person),
  hubs: z.array(hub),
  groups: z.array(group),
  questionsOfTheDay: z.array(
    z.strictObject({ question: z.string(), split: z.partialRecord(option, whole), mine: option.nullish() }),
  ),
  posts: z.array(post),
});

export type WrittenCommunity = z.infer<typeof communitySchema>;
export type WrittenPost = WrittenCommunity["posts"][number];
export type WrittenComment = WrittenPost["comments"][number];
