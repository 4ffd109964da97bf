import { COMMUNITY_ORIGIN } from "#common/settings.ts";
import { type PagePath, pathTo } from "../navigation/pages.ts";

/** The paths of all Circle pages. */
export const circleHref = {
  home: pathTo("circle"),
  post: (id: string) => pathTo("circle/post", { id }),
  question: (id: string) => pathTo("circle/question", { id }),
  person: (username: string) => pathTo("circle/person", { u: username }),
  hub: (slug: string) => pathTo("circle/hub", { slug }),
  join: (code: string) => pathTo("circle/join", { code }),
  write: (hub?: string) => pathTo("circle/new", { hub }),
  search: pathTo("circle/search"),
  hubs: pathTo("circle/hubs"),
  groups: pathTo("circle/groups"),
  saved: pathTo("circle/saved"),
  me: pathTo("circle/me"),
  welcome: pathTo("circle/welcome"),
  rules: pathTo("circle/rules"),
  privacy: pathTo("circle/privacy"),
};

/* Links to the community's website, for sharing outside the application. */

export const discussUrl = (question: string) => `${COMMUNITY_ORIGIN}/discuss/${encodeURIComponent(question)}`;
export const postUrl = (hub: string, post: string) =>
  `${COMMUNITY_ORIGIN}/h/${encodeURIComponent(hub)}/${post}`;
export const invitationUrl = (code: string) => `${COMMUNITY_ORIGIN}/join/${code}`;
export const GUIDELINES_URL = `${COMMUNITY_ORIGIN}/guidelines`;

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** Converts a link to the community's website to a page of the application; null for other links. */
export function screenForCommunityUrl(url: string): PagePath | null {
  const rest = url.startsWith(COMMUNITY_ORIGIN) ? url.slice(COMMUNITY_ORIGIN.length) : null;
  // Excludes hosts such as "circle.vazuzevu.com.example.org".
  if (rest === null || !/^($|[/?#])/.test(rest)) return null;
  const [path = ""] = rest.split(/[?#]/);
  try {
    return screenAt(path.split("/").filter(Boolean).map(decodeURIComponent));
  } catch {
    return null;
  }
}

/** Returns the page of a link to the community's website inside a text, such as a pasted invitation. */
export function communityPageIn(text: string) {
  const link = text.split(/\s/).find((word) => word.includes(COMMUNITY_ORIGIN));
  return link ? screenForCommunityUrl(link.slice(link.indexOf(COMMUNITY_ORIGIN))) : null;
}

function screenAt([place, first = "", second]: string[]) {
  switch (place) {
    case undefined:
      return circleHref.home;
    case "q":
      return second === undefined && /^[\w-]{22}$/.test(first) ? circleHref.question(uuidOf(first)) : null;
    case "discuss":
      return UUID.test(first) ? circleHref.question(first) : null;
    case "h":
      if (second !== undefined) return UUID.test(second) ? circleHref.post(second) : null;
      return /^[a-z\d-]{2,60}$/.test(first) ? circleHref.hub(first) : null;
    case "u":
      return /^\w{3,20}$/.test(first) ? circleHref.person(first) : null;
    case "join":
      return /^[a-z\d]{8}$/i.test(first) ? circleHref.join(first) : null;
    case "notifications":
      return pathTo("home", { inbox: 1 });
    case "saved":
      return circleHref.saved;
    case "search":
      return circleHref.search;
    default:
      return null;
  }
}

/** Decodes the id in the website's short links: 22 characters of base64url. */
function uuidOf(short: string) {
  const bytes = atob(short.replaceAll("-", "+").replaceAll("_", "/"));
  const digits = Array.from(bytes, (byte) => byte.charCodeAt(0).toString(16).padStart(2, "0")).join("");
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}
