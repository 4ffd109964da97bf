/*
 * Draws the streak page as soon as it is loaded, starts the confetti and handles sharing. The
 * bubbles of the week are laid out from the date at that moment.
 */
import { WEBSITE } from "#common/settings.ts";
import { shareText } from "~/lib/words/share-text.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, icon, show } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { throwConfetti } from "./confetti.ts";

const DAYS = ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"];
const FIRST_BURST_MS = 300;

show(
  el(
    "main",
    { className: "streak" },
    el("p", { className: "flame" }, icon("flame-filled"), el("b", { className: "label" }, "ON FIRE!")),
    el("h1", { className: "headline" }, "7 Day Streak!"),
    el("p", { className: "reading" }, "You're unstoppable. Keep it up!"),
    el("ol", { ariaLabel: "This week" }, dayBubbles(new Date())),
    el("a", { className: "action primary", href: addressOf("home") }, "Continue Learning"),
    el("button", { className: "action", onclick: share }, icon("share-2"), "Share Achievement"),
  ),
);
// Students whose system asks for reduced motion get no confetti.
if (!matchMedia("(prefers-reduced-motion: reduce)").matches) setTimeout(throwConfetti, FIRST_BURST_MS);

function dayBubbles(now: Date) {
  // getDay starts the week with Sunday as 0; the shift makes Monday 0. Monday gives (1 + 6) % 7 =
  // 0 and Sunday (0 + 6) % 7 = 6, matching the places in DAYS.
  const today = (now.getDay() + 6) % 7;
  return DAYS.map((day, place) => {
    if (place < today)
      return el("li", { className: "lozenge done", ariaLabel: `${day}, done` }, icon("check"));
    if (place > today) return el("li", { className: "lozenge", ariaLabel: day }, day.charAt(0));
    return el("li", { className: "lozenge today", ariaLabel: `${day}, today` }, icon("flame-filled"));
  });
}

async function share() {
  const text = "I just hit a 7-day study streak on Vazuzevu! 🚀";
  const outcome = await shareText(text, { title: "Vazuzevu Streak", url: WEBSITE });
  if (outcome === "copied") await say("Copied to clipboard!");
  // Outcomes other than "copied" and "failed" end without a message.
  if (outcome !== "failed") return;
  // Where the browser has a share function, a failure is only logged; elsewhere the student is
  // told that copying failed.
  if (typeof navigator.share === "function") console.warn("The streak could not be shared.");
  else await say("Couldn't copy — try again.");
}
