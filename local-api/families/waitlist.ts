import { randomBytes } from "node:crypto";
import { waitlist as endpoints } from "#common/api/waitlist.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

interface Waiting {
  contact: string;
  stage: string;
  code: string;
}

const AHEAD = 212;
/** Places that a student moves up for each friend who joins with their code. */
const PLACES_A_FRIEND = 5;

/** Simulates friends: each request for the position finds one more who has joined, up to three. */
export function waitlist({ store }: Backend) {
  const waiting = store.collection<Waiting>("waitlist");
  const friends = store.collection<number>("waitlist-friends");
  const placeOf = (code: string) =>
    AHEAD +
    waiting.all().findIndex((one) => one.code === code) +
    1 -
    PLACES_A_FRIEND * (friends.get(code) ?? 0);

  return routesFor(endpoints, {
    join({ body }) {
      const id = `${body.requestedStage}/${body.phoneOrEmail.toLowerCase()}`;
      const code = waiting.get(id)?.code ?? `VZ${randomBytes(3).toString("hex").toUpperCase()}`;
      waiting.put(id, { contact: body.phoneOrEmail, stage: body.requestedStage, code });
      return { success: true, referralCode: code, position: placeOf(code) };
    },
    stats({ params: { code } }) {
      if (!waiting.all().some((one) => one.code === code)) return { success: false };
      friends.put(code, Math.min(3, (friends.get(code) ?? -1) + 1));
      return { success: true, position: placeOf(code), totalJoined: friends.get(code) };
    },
  });
}
