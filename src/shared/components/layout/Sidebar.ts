import { studentName, studentPicture } from "~/lib/account/student.ts";
import { bridge } from "~/lib/bridge.ts";
import { getUser } from "~/lib/session/session.ts";
import { addressOf, assetAddress } from "../../../core/address.ts";
import { el, fill, icon } from "../../../core/element.ts";
import type { IconName } from "../../../core/icon-names.ts";
import type { PageName } from "../../../core/pages.ts";
import { logOut } from "../../services/log-out.ts";
import { signInNotice } from "./sign-in-notice.ts";
import { pollSupportNotifications } from "./support-replies.ts";

interface Destination {
  label: string;
  page: PageName;
  icon: IconName;
}

const NAV_HREFS: Record<string, Destination> = {
  home: { label: "Home", page: "home", icon: "layout-dashboard" },
  tests: { label: "Tests", page: "tests", icon: "file-text" },
  learn: { label: "Learn", page: "learn", icon: "book-open" },
  plan: { label: "Plan", page: "plan", icon: "calendar-check-2" },
  ai: { label: "AI Tutor", page: "aiTutor", icon: "sparkles" },
  review: { label: "Performance", page: "review", icon: "bar-chart-2" },
  settings: { label: "Settings", page: "settings", icon: "settings" },
};

const PROFILE_ENTRIES: Destination[] = [
  { label: "Download Manager", page: "downloadManager", icon: "download" },
  { label: "Help Center", page: "help", icon: "life-buoy" },
  { label: "Settings", page: "settings", icon: "settings" },
];

/** The navigation sidebar. It also loads what every page with a sidebar needs, such as the command palette. */
export class AppSidebar extends HTMLElement {
  #base = this.getAttribute("base-path") ?? "";
  #active = this.getAttribute("active-page") || "home";
  #menu = el("div", { className: "menu profile", hidden: true });
  #avatar = el("button", { className: "avatar", ariaHasPopup: "true", ariaExpanded: "false" });

  connectedCallback() {
    this.render();
    this.setupEventListeners();
    this.loadUser();
    pollSupportNotifications();
    this.mountGlobalOverlays();
  }

  render() {
    fill(
      this,
      el(
        "nav",
        { className: "rail", ariaLabel: "Pages" },
        el(
          "a",
          { href: addressOf("home", {}, this.#base) },
          el("img", { src: assetAddress("images/mark.svg", this.#base), alt: "Vazuzevu" }),
        ),
        Object.entries(NAV_HREFS).map(([key, destination]) => this.#entry(key, destination)),
        el("hr"),
        this.#avatar,
      ),
      this.#menu,
      signInNotice(this.#base, () => this.loadUser()),
    );
  }

  #entry(key: string, { label, page, icon: drawing }: Destination) {
    return el(
      "a",
      {
        className: "rail-entry",
        href: addressOf(page, {}, this.#base),
        ariaLabel: label,
        ariaCurrent: key === this.#active ? "page" : null,
      },
      icon(drawing),
      el("span", { className: "tooltip" }, label),
    );
  }

  setupEventListeners() {
    this.#avatar.onclick = () => this.#openMenu(this.#menu.hidden === true);
    document.addEventListener("click", ({ target }) => {
      if (target instanceof Node && !this.#menu.contains(target) && !this.#avatar.contains(target))
        this.#openMenu(false);
    });
    this.addEventListener("keydown", ({ key }) => {
      if (key !== "Escape" || this.#menu.hidden) return;
      this.#openMenu(false);
      this.#avatar.focus();
    });
  }

  #openMenu(isOpen: boolean) {
    this.#menu.hidden = !isOpen;
    this.#avatar.ariaExpanded = String(isOpen);
  }

  loadUser() {
    const name = studentName();
    const picture = studentPicture();
    const email = getUser()?.email;
    this.#avatar.ariaLabel = name;
    fill(this.#avatar, picture ? el("img", { src: picture, alt: "" }) : name.charAt(0).toUpperCase());
    fill(
      this.#menu,
      el("p", {}, el("b", { className: "strong" }, name), el("span", { className: "note" }, email)),
      PROFILE_ENTRIES.map(({ label, page, icon: drawing }) =>
        el("a", { href: addressOf(page, {}, this.#base) }, icon(drawing), label),
      ),
      el("hr"),
      el("button", { className: "out", onclick: () => logOut(this.#base) }, icon("log-out"), "Log Out"),
    );
  }

  mountGlobalOverlays() {
    const overlays = {
      "command-palette": () => import("../ui/CommandPalette.ts"),
      "update-toast": () => import("../ui/UpdateToast.ts"),
    };
    for (const [name, load] of Object.entries(overlays)) {
      const mount = () => {
        const overlay = document.createElement(name);
        overlay.setAttribute("base-path", this.#base);
        document.body.append(overlay);
      };
      load().then(mount, console.warn);
    }
    bridge()?.onNavigateSettings(() => location.assign(addressOf("settings", {}, this.#base)));
  }
}

customElements.define("app-sidebar", AppSidebar);
