import { bridge } from "~/lib/bridge.ts";
import { addressOf } from "../../../core/address.ts";
import { el, fill, icon } from "../../../core/element.ts";
import type { IconName } from "../../../core/icon-names.ts";
import type { PageName } from "../../../core/pages.ts";

interface Item {
  label: string;
  icon: IconName;
  /** The page to open. Without one, the item runs an action and the palette stays open. */
  page?: PageName;
}

const NAVIGATE: Item[] = [
  { label: "Home", page: "home", icon: "layout-dashboard" },
  { label: "Tests", page: "tests", icon: "file-text" },
  { label: "Learn", page: "learn", icon: "book-open" },
  { label: "Flashcards", page: "flashcards", icon: "book-open" },
  { label: "Library", page: "library", icon: "book-open" },
  { label: "Syllabus", page: "syllabus", icon: "book-open" },
  { label: "Plan", page: "plan", icon: "calendar-check-2" },
  { label: "AI Tutor", page: "aiTutor", icon: "sparkles" },
  { label: "Performance / Review", page: "review", icon: "bar-chart-2" },
  { label: "Settings", page: "settings", icon: "settings" },
  { label: "Download Manager", page: "downloadManager", icon: "download" },
  { label: "Help Center", page: "help", icon: "life-buoy" },
];
const CHECK_FOR_UPDATES: Item = { label: "Check for Updates", icon: "refresh-cw" };
const ITEMS = [...NAVIGATE, CHECK_FOR_UPDATES];

const HINT_MS = 3500;

/** A searchable list of pages and commands. The main process handles its keyboard shortcut. */
export class CommandPalette extends HTMLElement {
  #items = ITEMS;
  #selected = 0;
  #hintTimer: ReturnType<typeof setTimeout> | undefined;

  #field = el("input", {
    type: "text",
    placeholder: "Jump to a page or run a command...",
    autocomplete: "off",
    spellcheck: false,
    role: "combobox",
    ariaLabel: "Jump to a page or run a command",
    ariaExpanded: "true",
    oninput: () => this.filter(),
    onkeydown: (event) => this.#onKey(event),
  });
  #list = el("div", { id: "palette-list", role: "listbox", ariaLabel: "Pages and commands" });
  #hint = el("p", { className: "note", role: "status" });
  #layer = el(
    "dialog",
    {
      className: "palette-layer",
      ariaLabel: "Command palette",
      onmousedown: (event) => this.#onPress(event),
    },
    el(
      "div",
      { className: "palette" },
      el("div", { className: "palette-field" }, icon("search", "quiet"), this.#field, el("kbd", {}, "ESC")),
      this.#list,
      this.#hint,
    ),
  );

  connectedCallback() {
    this.#field.setAttribute("aria-controls", this.#list.id);
    fill(this, this.#layer);
    bridge()?.onCommandPaletteToggle(() => this.toggle());
  }

  open() {
    this.#layer.showModal();
    this.#field.value = "";
    this.filter();
    this.#field.focus();
  }

  close() {
    this.#layer.close();
  }

  toggle() {
    if (this.#layer.open) this.close();
    else this.open();
  }

  filter() {
    const wanted = this.#field.value.trim().toLowerCase();
    this.#items = ITEMS.filter(({ label }) => label.toLowerCase().includes(wanted));
    this.#selected = 0;
    this.#draw();
  }

  #draw() {
    const groupOf = (item?: Item) => item && (item.page ? "Navigate" : "Actions");
    const rows = this.#items.flatMap((item, index) => {
      const group = groupOf(item);
      const heading =
        group !== groupOf(this.#items[index - 1]) && el("p", { className: "label quiet" }, group);
      return [heading, this.#option(item, index)];
    });
    fill(
      this.#list,
      rows.length > 0 ? rows : el("p", { className: "quiet" }, "No matches. Try a different search."),
    );
    this.#select(this.#selected);
  }

  #option({ label, icon: drawing }: Item, index: number) {
    return el(
      "div",
      {
        id: `palette-${index}`,
        role: "option",
        onmousemove: () => this.#select(index),
        onclick: () => this.runItem(index),
      },
      icon(drawing),
      label,
    );
  }

  #select(index: number) {
    this.#selected = index;
    for (const option of this.#list.querySelectorAll("[role=option]")) {
      const isSelected = option.id === `palette-${index}`;
      option.ariaSelected = String(isSelected);
      if (!isSelected) continue;
      this.#field.setAttribute("aria-activedescendant", option.id);
      option.scrollIntoView({ block: "nearest" });
    }
  }

  #onKey(event: KeyboardEvent) {
    const { key } = event;
    if (key === "ArrowDown") this.#select(Math.min(this.#selected + 1, this.#items.length - 1));
    else if (key === "ArrowUp") this.#select(Math.max(this.#selected - 1, 0));
    else if (key === "Enter") this.runItem(this.#selected);
    // Tab does nothing, because the search field is the only control.
    else if (key !== "Tab") return;
    event.preventDefault();
  }

  #onPress({ target }: MouseEvent) {
    if (target === this.#layer) this.close();
  }

  runItem(index: number) {
    const item = this.#items[index];
    if (!item) return;
    if (!item.page) return void this.#sayVersion();
    this.close();
    location.assign(addressOf(item.page, {}, this.getAttribute("base-path") ?? ""));
  }

  /** Only shows the version: updates are downloaded automatically and announced by the update toast. */
  async #sayVersion() {
    const version = await bridge()?.getAppVersion();
    if (version) this.flashHint(`Running v${version}. Updates check automatically in the background.`);
  }

  flashHint(text: string) {
    clearTimeout(this.#hintTimer);
    this.#hint.textContent = text;
    this.#hintTimer = setTimeout(() => fill(this.#hint), HINT_MS);
  }
}

customElements.define("command-palette", CommandPalette);
