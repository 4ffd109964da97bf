import { expect, test } from "vitest";
import { COMMUNITY_ORIGIN } from "#common/settings.ts";
import { communityPageIn, postUrl, screenForCommunityUrl } from "./links.ts";

const ID = "3f2b8c1e-0a4d-4f6b-9c7e-1d2a3b4c5d6e";
const SHORT = Buffer.from(ID.replaceAll("-", ""), "hex").toString("base64url");

test.each([
  ["", "/circle/"],
  ["/?ref=mail#top", "/circle/"],
  [`/q/${SHORT}?ref=mail`, `/circle/question/?id=${ID}`],
  [`/q/${SHORT.slice(1)}`, null],
  [`/q/${SHORT}/more`, null],
  [`/discuss/${ID.toUpperCase()}/slug`, `/circle/question/?id=${ID.toUpperCase()}`],
  [`/h/Any%20Hub/${ID}`, `/circle/post/?id=${ID}`],
  ["/h/study-habits", "/circle/hub/?slug=study-habits"],
  ["/h/Physics", null],
  ["/h/physics/no-post", null],
  ["/u/musa_k", "/circle/person/?u=musa_k"],
  ["/join/PHYS7PM2", "/circle/join/?code=PHYS7PM2"],
  ["/notifications", "/?inbox=1"],
  ["/u/%E0%A4%A", null],
  ["/admin", null],
  // Other hosts that only look like ours.
  [".example.org/saved", null],
  ["saved", null],
  ["@example.org/saved", null],
  [":8443/saved", null],
])("a link to the community's website with %j leads to %j", (rest, page) => {
  expect(screenForCommunityUrl(COMMUNITY_ORIGIN + rest)).toBe(page);
});

test("a link to a post opens it, whatever its group is called", () => {
  const link = postUrl("100%-physics?-#1-ab12cd", ID);
  expect(communityPageIn(`Look: ${link}`)).toBe(`/circle/post/?id=${ID}`);
});
