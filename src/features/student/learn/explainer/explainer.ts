import { type FoundExplainer, findExplainer } from "~/lib/explainer/find-explainer.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, show } from "../../../../core/element.ts";
import { play } from "./player.ts";
import { presenter } from "./presenter.ts";

/** Time that the system needs to load its list of voices. */
const VOICES_MS = 250;

const address = new URLSearchParams(location.search);
const page = el("main", { className: "explainer" });
const zorby = presenter();

show(page);
zorby.show("thinking");
fill(page, el("div", { className: "wait", role: "status" }, zorby.element, "Loading explainer…"));
void findExplainer(address.get("id"), address.get("subject"), { isAnonymous: true }).then(begin);

function begin({ explainer, isStandIn }: FoundExplainer) {
  if (!isStandIn) return void setTimeout(() => play(page, zorby, explainer), VOICES_MS);
  fill(
    page,
    el(
      "div",
      { className: "wait" },
      el("h1", { className: "title" }, "No explainer found"),
      el("a", { className: "action primary", href: addressOf("learn") }, "Back"),
    ),
  );
}
