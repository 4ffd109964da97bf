import type {
  CircleComment,
  CircleHub,
  CirclePerson,
  CirclePost,
  CirclePrefs,
  CircleProfile,
} from "#common/api/circle-records.ts";

/* Circle as the server keeps it: the same for everybody. What one student sees of it is worked out for them. */

export interface Member
  extends CirclePerson,
    Pick<CircleProfile, "examYear" | "bio" | "followers" | "following" | "helped" | "standing"> {}

export interface Post
  extends Pick<
    CirclePost,
    "id" | "kind" | "title" | "body" | "score" | "hidden" | "createdAt" | "milestone"
  > {
  hub: string;
  /** A member's id, as everywhere here. */
  author: string;
  /** A past question's id. */
  question: string | null;
  poll: { label: string; votes: number }[] | null;
  zorby: string | null;
  /** Only who follows its author sees it. */
  forFollowers: boolean;
}

export interface Comment
  extends Pick<
    CircleComment,
    "id" | "parentId" | "body" | "createdAt" | "score" | "accepted" | "claimed" | "gone"
  > {
  post: string;
  author: string;
}

/** A hub, or a study group with the members that it knows by name. */
export interface Hub extends Omit<CircleHub, "joined"> {
  people: string[];
}

export interface Invitation {
  code: string;
  hub: string;
  expiresAt: string;
}

/** A question of the day, in its subject, with how many chose each option. */
export interface Asked {
  id: string;
  subject: string;
  split: Record<string, number>;
}

/** Two who see nothing of each other. */
export interface Block {
  by: string;
  whom: string;
}

/** What one account has done in Circle. */
export interface Standing {
  /** The member that the student is, from joining on. */
  member: string | null;
  birthYear: number | null;
  hubs: string[];
  follows: string[];
  /** Ids of posts and replies. */
  votes: string[];
  saved: string[];
  /** By post, the place of the chosen option. */
  polls: Record<string, number>;
  /** By question, the letter. */
  answers: Record<string, string>;
  prefs: Omit<CirclePrefs, "young">;
}
