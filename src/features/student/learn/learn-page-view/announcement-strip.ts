import type { Announcement } from "#common/api/announcements.ts";
import { parseUrl } from "#common/parse-url.ts";
import { WEBSITE } from "#common/settings.ts";
import { announcementColor } from "~/lib/home/announcements.ts";
import { el } from "../../../../core/element.ts";

export const announcementStrip = (announcements: Announcement[]) => [
  el("h2", { className: "lead" }, "New This Week"),
  el("div", { className: "strip" }, announcements.map(announcementCard)),
];

function announcementCard(announcement: Announcement) {
  const { type, emoji, title, description, subjectSlug, linkUrl, linkLabel } = announcement;
  const address = webAddress(linkUrl);
  return el(
    "article",
    {},
    el(
      "p",
      { className: "line badges" },
      el("span", { className: "emoji" }, emoji || "📢"),
      el(
        "span",
        { className: "pill kind", style: { "--kind": announcementColor(type || undefined) } },
        (type || "update").replace("_", " ").toUpperCase(),
      ),
      subjectSlug && el("span", { className: "pill" }, subjectSlug.toUpperCase()),
    ),
    el("h3", { className: "strong two-lines" }, title),
    el("p", { className: "note two-lines", title: description }, description),
    address &&
      el("a", { className: "link", href: address, target: "_blank" }, `${linkLabel || "Learn More"} →`),
  );
}

/** Returns the URL of a web page and rejects scripts. Relative links point to the product's website. */
function webAddress(link: string | undefined) {
  const address = link ? parseUrl(link, WEBSITE) : undefined;
  return address && /^https?:$/.test(address.protocol) ? address.href : undefined;
}
