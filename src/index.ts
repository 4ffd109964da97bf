import { stored } from "~/lib/storage/stored.ts";
import { addressOf, assetAddress } from "./core/address.ts";
import { el, show } from "./core/element.ts";

const SPLASH_MS = 3000;

show(
  el(
    "main",
    { className: "splash" },
    el("img", { src: assetAddress("images/logo.png"), alt: "Vazuzevu Logo", width: 200 }),
    el("div", { className: "progress", role: "progressbar", ariaLabel: "Loading" }, el("i")),
    el("p", { className: "label quiet" }, "INITIALIZING PREP ENGINE..."),
  ),
);
addEventListener("load", () => setTimeout(openFirstPage, SPLASH_MS));

/** Replaces the splash screen in the history, so that Back doesn't return to it. */
function openFirstPage() {
  location.replace(addressOf(stored.setupComplete.read() ? "home" : "carousel"));
}
