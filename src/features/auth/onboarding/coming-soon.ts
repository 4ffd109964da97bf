import { el, icon } from "../../../core/element.ts";
import type { IconName } from "../../../core/icon-names.ts";
import { showBesidePane, task, taskHeading } from "../start-frame.ts";
import { countdown } from "./countdown.ts";

interface Portal {
  badge: string;
  heading: string;
  paragraph: string;
  features: [icon: IconName, name: string][];
  cards: [title: string, line: string][];
  footer: string;
  hint: string;
  button: string;
  thanks: string;
}

/** Shows the page of a portal that isn't available yet, for parents or educators. */
export function showComingSoon(portal: Portal) {
  const untilLaunch = countdown();
  untilLaunch.tick();
  showBesidePane(
    [
      el(
        "ul",
        { className: "portal-cards" },
        portal.cards.map(([title, line]) =>
          el("li", {}, el("h2", {}, title), el("p", { className: "quiet" }, line)),
        ),
      ),
      el("p", { className: "quiet" }, portal.footer),
    ],
    task(
      true,
      el(
        "button",
        { className: "link", onclick: () => history.back() },
        icon("arrow-left"),
        " Back to role selection",
      ),
      el("p", {}, el("span", { className: "pill blue" }, portal.badge)),
      taskHeading(portal.heading, portal.paragraph),
      untilLaunch.element,
      el(
        "ul",
        { className: "portal-features" },
        portal.features.map(([look, name]) => el("li", {}, icon(look), name)),
      ),
      earlyAccess(portal),
    ),
  );
}

/** Only thanks the visitor: the address isn't sent or stored. */
function earlyAccess({ hint, button, thanks }: Portal) {
  const address = el("input", { className: "input", inputMode: "email", placeholder: hint, ariaLabel: hint });
  const join = el("button", { className: "action primary" }, button);

  function joinWaitlist(submission: SubmitEvent) {
    submission.preventDefault();
    if (address.value === "") return;
    join.textContent = thanks;
    join.classList.add("joined");
    address.disabled = true;
  }
  return el("form", { className: "early-access", onsubmit: joinWaitlist }, address, join);
}
