/*
 * Assembles the settings page from its four sections and switches between them. All sections are
 * in the page from the start, and choosing a tab only changes which one is hidden, so text typed
 * in one survives a visit to another. The "open" class on the page records whether a tab's content
 * has been entered.
 */
import { el, icon, show } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { appearance } from "./appearance.ts";
import { notifications } from "./notifications.ts";
import { profile } from "./profile.ts";
import { security } from "./security.ts";

interface Tab {
  label: string;
  icon: IconName;
  view: HTMLElement;
}

/**
 * The order gives both the order of the buttons and the tab shown first.
 */
const TABS: Tab[] = [
  { label: "Profile", icon: "user", view: profile },
  { label: "Security & Account", icon: "shield", view: security },
  { label: "Notifications", icon: "bell", view: notifications },
  { label: "Appearance", icon: "palette", view: appearance },
];

const buttons = TABS.map((tab) =>
  el(
    "button",
    {
      onclick() {
        switchTab(tab);
        // Narrow windows show either the tabs or the chosen tab's content.
        page.classList.add("open");
        window.scrollTo(0, 0);
      },
    },
    icon(tab.icon),
    tab.label,
  ),
);
const page = el(
  "main",
  { className: "page settings" },
  el("nav", { ariaLabel: "Settings" }, el("h1", { className: "headline" }, "Settings"), buttons),
  el(
    "div",
    { className: "content" },
    el(
      "button",
      { className: "icon-button back", title: "Settings", onclick: showMobileMenu },
      icon("arrow-left"),
    ),
    TABS.map(({ view }) => view),
  ),
);
// Runs before the page is shown, since until then no section is hidden.
switchTab(TABS[0]);
show(page);

function switchTab(chosen: Tab | undefined) {
  for (const [place, tab] of TABS.entries()) {
    tab.view.hidden = tab !== chosen;
    // The buttons were made from TABS in the same order, so a tab and its button share a position.
    buttons[place]?.setAttribute("aria-current", String(tab === chosen));
  }
}

function showMobileMenu() {
  page.classList.remove("open");
}
