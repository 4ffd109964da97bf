import { randomBytes } from "node:crypto";
import { circleHubs as endpoints } from "#common/api/community.ts";
import { toSlug } from "#common/slugs.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";
import { type Circle, found, type Viewer, withEntry } from "./circle.ts";
import { hubFor } from "./views.ts";

const LARGEST_GROUP = 30;
const INVITATION_MS = 7 * 86_400_000;

/** Public hubs, and study groups by invitation. */
export const hubs = (circle: Circle) =>
  routesFor(endpoints, {
    all({ context }) {
      const viewer = circle.viewer(context);
      return {
        hubs: circle.hubs
          .all()
          .map((hub) => hubFor(viewer, hub))
          .filter((hub) => !hub.private || hub.joined),
      };
    },
    membership({ params: { slug }, body: { on }, context }) {
      const viewer = circle.viewer(context);
      viewer.requireMember();
      const hub = found(circle.hubs.get(slug));
      if (on && hub.private && !viewer.standing.hubs.includes(slug))
        throw httpError(403, { error: "Ask a member of the group for an invitation." });
      enter(circle, viewer, slug, on);
    },
    createGroup({ body: { name, description }, context }) {
      const viewer = circle.viewer(context);
      viewer.requireMember();
      const slug = `${toSlug(name).slice(0, 50) || "group"}-${randomBytes(3).toString("hex")}`;
      const group = { slug, name, description, members: 0, private: true, category: "", people: [] };
      circle.hubs.put(slug, group);
      enter(circle, viewer, slug, true);
      return { slug };
    },
    invite({ params: { slug }, context }) {
      const viewer = circle.viewer(context);
      if (!viewer.standing.hubs.includes(slug)) throw httpError(404);
      const code = randomBytes(4).toString("hex").toUpperCase();
      const expiresAt = new Date(Date.now() + INVITATION_MS).toISOString();
      circle.invitations.put(code, { code, hub: slug, expiresAt });
      return { code };
    },
    preview({ params: { code }, context }) {
      circle.viewer(context);
      const { hub, isValid } = invitationAt(circle, code);
      const { name, description, members } = hub;
      return { group: { name, description, members, valid: isValid } };
    },
    joinGroup({ params: { code }, context }) {
      const viewer = circle.viewer(context);
      viewer.requireMember();
      const { hub, isValid } = invitationAt(circle, code);
      if (!isValid) throw httpError(410, { error: "This invite has expired. Ask for a new one." });
      if (hub.members >= LARGEST_GROUP) throw httpError(409, { error: "This group is full." });
      enter(circle, viewer, hub.slug, true);
      return { slug: hub.slug };
    },
  });

function invitationAt(circle: Circle, code: string) {
  const invitation = found(circle.invitations.get(code.toUpperCase()), "There is no such invite.");
  return {
    hub: found(circle.hubs.get(invitation.hub)),
    isValid: Date.parse(invitation.expiresAt) > Date.now(),
  };
}

/** Joins or leaves a hub. Idempotent. */
function enter(circle: Circle, { standing, self, save }: Viewer, slug: string, on: boolean) {
  const hub = found(circle.hubs.get(slug));
  const change = Number(on) - Number(standing.hubs.includes(slug));
  circle.hubs.put(slug, {
    ...hub,
    members: hub.members + change,
    people: hub.private ? withEntry(hub.people, self, on) : [],
  });
  standing.hubs = withEntry(standing.hubs, slug, on);
  save();
}
