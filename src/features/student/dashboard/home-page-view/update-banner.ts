/*
 * Tells the student about newer subject packages. The banner starts hidden; checkForUpdates fills
 * in the count and only then reveals it, so it doesn't appear without its text.
 */
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { dailyUpdateCount } from "../../../../core/services/subject-versions.ts";

const text = el("p", { className: "strong" });

/** A banner at the top of the page, hidden unless installed subjects have newer packages. */
export const updateBanner = el(
  "section",
  { className: "update-banner line notice blue", hidden: true, role: "status" },
  icon("refresh-cw"),
  text,
  el("a", { className: "action compact", href: addressOf("downloadManager") }, "Update Now"),
  el("button", { className: "icon-button", title: "Close", onclick: close }, icon("x")),
);

export async function checkForUpdates() {
  const count = await dailyUpdateCount();
  if (count === 0) return;
  fill(text, `${counted(count, "subject update")} available`);
  updateBanner.hidden = false;
}

/**
 * The dismissal isn't stored: another checkForUpdates that finds updates would show the banner
 * again.
 */
function close() {
  updateBanner.hidden = true;
}
