import { grouped } from "#common/dates-and-numbers.ts";
import { WHATSAPP_SHARE } from "#common/settings.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { standingNow, waitlistShareText } from "~/lib/waitlist.ts";
import { counted } from "~/lib/words/counted.ts";
import { copyText } from "~/lib/words/share-text.ts";
import { addressOf } from "../../../core/address.ts";
import { el, icon } from "../../../core/element.ts";
import { toast } from "../../../shared/components/ui/toast.ts";
import { plainPane, showBesidePane, task } from "../start-frame.ts";

const ASK_AGAIN_MS = 15_000;

const query = new URLSearchParams(location.search);
const code = query.get("referralCode") ?? "";
const shareText = waitlistShareText(code, query.get("stage") ?? "");
let standing = { position: Number.parseInt(query.get("position") ?? "", 10) || 1, friends: 0 };

const place = el("p", { className: "figure" });
const progress = el("p", { className: "quiet", role: "status" });

showBesidePane(
  plainPane(),
  task(
    false,
    el("section", {}, el("h1", { className: "label quiet" }, "YOUR POSITION"), place, progress),
    el(
      "section",
      { className: "code" },
      el("h2", { className: "label quiet" }, "YOUR REFERRAL CODE"),
      el(
        "button",
        { className: "option", title: "Copy", onclick: copyCode },
        el("b", { className: "lead grow" }, code || "— — —"),
        icon("copy"),
      ),
      el("p", { className: "note" }, "Every friend who uses this code moves you up the list"),
    ),
    el(
      "div",
      { className: "line" },
      el("button", { className: "action primary grow", onclick: shareWhatsApp }, "Share on WhatsApp"),
      el("button", { className: "icon-button", title: "Copy to share", onclick: copyCode }, icon("share-2")),
    ),
    el("a", { className: "action", href: addressOf("carousel") }, "Done"),
  ),
);
renderPosition();
if (code) {
  void fetchStats();
  setInterval(fetchStats, ASK_AGAIN_MS);
}

function renderPosition() {
  const { position, friends } = standing;
  place.textContent = `#${grouped(position)}`;
  progress.textContent =
    friends > 0
      ? `You've helped ${counted(friends, "friend")} join — keep going!`
      : "Share your link to move up the waitlist.";
}

async function fetchStats() {
  // If the request fails, the last known place stays until the next one.
  standing = await standingNow(code, standing, { isAnonymous: true }).catch(() => standing);
  renderPosition();
}

function copyCode() {
  copyText(code || shareText).then(
    () => toast("Copied!"),
    () => toast("Couldn't copy — try again."),
  );
}

function shareWhatsApp() {
  openOutside(`${WHATSAPP_SHARE}?text=${encodeURIComponent(shareText)}`);
}
