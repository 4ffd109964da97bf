import { randomUUID } from "node:crypto";
import { circlePeople as endpoints } from "#common/api/community.ts";
import { routesFor } from "../routes.ts";
import type { Store } from "../store.ts";
import { type Circle, found, withEntry } from "./circle.ts";
import { personOf, postFor } from "./views.ts";

const EXCERPT = 200;

export const people = (circle: Circle, store: Store) =>
  routesFor(endpoints, {
    read({ params: { username }, context }) {
      const viewer = circle.viewer(context);
      const member = found(circle.people.all().find((person) => person.username === username));
      const { id, followers, following, helped, examYear, bio, standing } = member;
      const isBlocked = circle.blocks.get(`${viewer.self} ${id}`) !== undefined;
      return {
        person: personOf(member),
        posts: circle
          .newestPosts()
          .filter((post) => post.author === id && viewer.canSee(post))
          .map((post) => postFor(viewer, circle, post)),
        mine: id === viewer.self,
        isFollowing: viewer.standing.follows.includes(id),
        isBlocked,
        followers,
        following,
        helped,
        examYear,
        bio,
        standing,
        explanations: viewer.isUnseen(id) ? [] : explanationsBy(circle, id),
      };
    },
    follow({ params: { id }, body: { on }, context }) {
      const viewer = circle.viewer(context);
      viewer.requireMember();
      const member = found(circle.people.get(id));
      const { standing } = viewer;
      const change = Number(on) - Number(standing.follows.includes(id));
      circle.people.put(id, { ...member, followers: member.followers + change });
      standing.follows = withEntry(standing.follows, id, on);
      viewer.save();
    },
    block({ params: { id }, body: { on }, context }) {
      const viewer = circle.viewer(context);
      found(circle.people.get(id));
      const place = `${viewer.self} ${id}`;
      if (!on) return circle.blocks.remove(place);
      circle.blocks.put(place, { by: viewer.self, whom: id });
      viewer.standing.follows = withEntry(viewer.standing.follows, id, false);
      viewer.save();
    },
    blocked({ context }) {
      const { self } = circle.viewer(context);
      const blocked = circle.blocks.all().filter(({ by }) => by === self);
      return { people: blocked.map(({ whom }) => personOf(circle.people.get(whom))) };
    },
    report({ body, context }) {
      const { account } = circle.viewer(context);
      store.collection("circle-reports", account.id).put(randomUUID(), body);
    },
  });

const explanationsBy = (circle: Circle, author: string) =>
  circle.comments
    .all()
    .filter((comment) => comment.author === author && comment.claimed)
    .map(({ id, post, body, score }) => ({
      id,
      postId: post,
      title: circle.posts.get(post)?.title ?? "",
      excerpt: body.slice(0, EXCERPT),
      helpful: score,
    }));
