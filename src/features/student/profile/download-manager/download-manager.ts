import { subjects as addresses } from "#common/api/subjects.ts";
import { grouped } from "#common/dates-and-numbers.ts";
import { messageOf } from "#common/failure.ts";
import { isRecord } from "#common/is-record.ts";
import { toSlug } from "#common/slugs.ts";
import { getInstalledSubjectNames } from "~/lib/account/user-stats.ts";
import { call } from "~/lib/api/call.ts";
import { loadVersions } from "~/lib/subjects/versions.ts";
import { counted } from "~/lib/words/counted.ts";
import { fmtSize } from "~/lib/words/file-size.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { publish } from "../../../../core/publish.ts";
import { countUpdates, leaveSubject } from "../../../../core/services/subject-versions.ts";
import { ALL_SUBJECTS, subjectIcon } from "../../../../core/subjects.ts";
import { ask } from "../../../../shared/components/ui/message-box.ts";
import { toast } from "../../../../shared/components/ui/toast.ts";
import { addSubjectLocal, downloadSubject, type Progress } from "./install-subject.ts";
import { saveBackup } from "./local-backup.ts";

/** A subject's package on the server. */
interface Offer {
  version: string;
  hasPackage: boolean;
  fileSize: number;
}

interface Subject {
  name: string;
  slug: string;
}

/** How long a completed download stays visible. */
const DONE_SHOWN_MS = 1000;

let offers = new Map<string, Offer>();
/** Progress of the running downloads, by slug. */
const downloads = new Map<string, Progress>();
/** Slugs of the subjects that are being added, with or without a download. */
const additions = new Set<string>();

const connection = el("span", { className: "pill connection", role: "status" });
const checkButton = el("button", { className: "action compact", onclick: checkUpdates }, "Check Updates");
const storageLine = el("p", { className: "strong" });
const updates = el("section", { className: "updates" });
const summary = el("span", { className: "note" });
const list = el("ul", { className: "rows" });
const shelf = el("ul", { className: "shelf" });

show(
  el(
    "main",
    { className: "page" },
    el("a", { className: "link back", href: addressOf("settings") }, icon("chevron-left"), "Profile"),
    el(
      "header",
      { className: "bar" },
      el("h1", { className: "headline" }, "Subject Manager"),
      connection,
      el("button", { className: "action compact", onclick: backup }, "Backup Data"),
      checkButton,
    ),
    storageLine,
    el("p", { className: "note" }, "Local subject storage"),
    el(
      "div",
      { className: "manage" },
      el(
        "div",
        {},
        updates,
        el(
          "section",
          { className: "mine" },
          el(
            "div",
            { className: "line" },
            el("h2", { className: "lead grow" }, "Installed Subjects"),
            summary,
          ),
          list,
        ),
      ),
      el(
        "section",
        { className: "side" },
        el("h2", { className: "lead" }, "Add Subjects"),
        el("p", { className: "note" }, "Download from server or add bundled local content."),
        shelf,
      ),
    ),
  ),
);
draw();
const firstAnswer = init();
publish({
  SM: {
    init,
    loadServerMeta,
    renderInstalled,
    renderUpdates,
    renderAllSubjects,
    downloadSubject: (slug: string, name: string) => showDownload({ slug, name }),
    addSubjectLocal: (name: string, slug: string) => addFromHere({ slug, name }),
    removeSubject: (name: string, slug: string) => removeSubject({ slug, name }),
    checkUpdates,
    backup,
    toast,
  },
});

async function init() {
  await loadServerMeta();
  draw();
}

async function loadServerMeta() {
  try {
    const { subjects } = await call(addresses.catalog, { isAnonymous: true });
    offers = new Map(
      subjects.filter(isRecord).map(({ slug, version, hasPackage, fileSize }) => {
        const offer = {
          version: String(version ?? ""),
          hasPackage: hasPackage === true,
          fileSize: Number(fileSize) || 0,
        };
        return [String(slug), offer];
      }),
    );
    connection.textContent = "Server connected";
    connection.classList.add("online");
  } catch {
    for (const { slug } of ALL_SUBJECTS) offers.set(slug, { version: "", hasPackage: false, fileSize: 0 });
    connection.textContent = "Offline mode";
    connection.classList.remove("online");
  }
}

function mySubjects(): Subject[] {
  const named = (name: string) => ALL_SUBJECTS.find((subject) => subject.name === name);
  return getInstalledSubjectNames().map((name) => named(name) ?? { name, slug: toSlug(name) });
}

function isOffered({ name }: Subject) {
  return ALL_SUBJECTS.some((subject) => subject.name === name);
}

/** Any different version counts as an update, because the server may return to an earlier one. */
function hasUpdate({ slug }: Subject) {
  const here = loadVersions()[slug]?.version;
  const offered = offers.get(slug)?.version;
  return Boolean(here && offered && here !== offered);
}

function draw() {
  const focused = document.activeElement?.id;
  renderUpdates();
  renderInstalled();
  renderAllSubjects();
  if (focused) document.getElementById(focused)?.focus();
}

function renderUpdates() {
  const stale = mySubjects().filter((subject) => isOffered(subject) && hasUpdate(subject));
  fill(updates, stale.map(updateRow));
  updates.hidden = stale.length === 0;
}

function renderInstalled() {
  const mine = mySubjects();
  const installed = `${counted(mine.length, "subject")} installed`;
  const versions = loadVersions();
  const questions = mine.reduce((sum, { slug }) => sum + (versions[slug]?.questionCount ?? 0), 0);
  storageLine.textContent = `${installed} · ${grouped(questions)} questions total`;
  summary.textContent = installed;
  fill(list, mine.length > 0 ? mine.map(installedRow) : nothingInstalled());
}

function renderAllSubjects() {
  const mine = mySubjects();
  fill(
    shelf,
    ALL_SUBJECTS.map((subject) => shelfRow(subject, mine)),
  );
}

/** The first update has the page's primary button. */
function updateRow(subject: Subject, place: number, all: Subject[]) {
  const { name, slug } = subject;
  const isFirst = place === 0;
  const versions = `v${loadVersions()[slug]?.version || "?"} → v${offers.get(slug)?.version || "?"}`;
  return el(
    "div",
    { className: "line" },
    el(
      "div",
      { className: "grow" },
      isFirst &&
        el(
          "div",
          { className: "line" },
          el("h2", { className: "label quiet" }, "Updates Available"),
          el("span", { className: "pill warm" }, `${counted(all.length, "subject")} to update`),
        ),
      el("b", { className: "title" }, el("span", { className: isFirst ? "marked" : "" }, name)),
      el("span", { className: "note" }, versions),
    ),
    el(
      "button",
      {
        id: `update-now-${slug}`,
        className: isFirst ? "action primary" : "action",
        ariaLabel: `Update ${name} now`,
        onclick: () => showDownload(subject),
      },
      "Update Now",
    ),
  );
}

function installedRow(subject: Subject) {
  const { name, slug } = subject;
  const isStale = hasUpdate(subject);
  const update = { id: `update-${slug}`, className: "action compact", ariaLabel: `Update ${name}` };
  const remove = { id: `remove-${slug}`, className: "action compact plain", ariaLabel: `Remove ${name}` };
  return el(
    "li",
    {},
    icon(subjectIcon(name)),
    el(
      "div",
      { className: "grow" },
      el("b", { className: "strong" }, name),
      el(
        "p",
        { className: "note" },
        whatIsHere(slug),
        isStale && el("span", { className: "pill warm" }, `Update v${offers.get(slug)?.version} available`),
      ),
      progressOf(slug),
    ),
    isStale && el("button", { ...update, onclick: () => showDownload(subject) }, "Update"),
    el("button", { ...remove, onclick: () => removeSubject(subject) }, "Remove"),
  );
}

function whatIsHere(slug: string) {
  const record = loadVersions()[slug];
  if (!record) return "Local bundle";
  const { questionCount = 0, flashcardCount = 0, version } = record;
  return `${grouped(questionCount)} Questions · ${grouped(flashcardCount)} Flashcards · v${version}`;
}

function nothingInstalled() {
  return el(
    "li",
    { className: "nothing" },
    icon("book-open"),
    el(
      "p",
      {},
      el("b", { className: "strong" }, "No subjects installed yet"),
      el("span", { className: "note" }, "Add subjects from the grid below to start practising"),
    ),
  );
}

function shelfRow(subject: Subject, mine: Subject[]) {
  const { name, slug } = subject;
  const isMine = mine.some((other) => other.name === name);
  const button = {
    id: `add-${slug}`,
    // Not `disabled`, because the button that the student has just pressed must keep the focus.
    ariaDisabled: String(isMine),
    onclick: isMine ? null : () => addSubject(subject),
  };
  return el(
    "li",
    {},
    el(
      "button",
      button,
      icon(subjectIcon(name)),
      el("span", { className: "grow" }, name),
      isMine ? el("span", { className: "note" }, "Added") : wayToAdd(offers.get(slug)),
    ),
    !isMine && progressOf(slug),
  );
}

function wayToAdd(offer: Offer | undefined) {
  if (!offer?.hasPackage) return icon("plus");
  const size = offer.fileSize > 0 && el("span", { className: "note" }, ` (${fmtSize(offer.fileSize)})`);
  return el("span", { className: "label" }, "DL", size);
}

/** Shows the download's progress; hidden if there is none. */
function progressOf(slug: string) {
  const block = el("div", { className: "download", hidden: true, dataset: { slug } });
  const progress = downloads.get(slug);
  if (progress) showProgress(block, progress);
  return block;
}

function showProgress(block: HTMLElement, { percent, text }: Progress) {
  const bar = { className: "progress", role: "progressbar", ariaLabel: text, ariaValueNow: String(percent) };
  fill(
    block,
    el("div", bar, el("i", { style: { width: `${percent}%` } })),
    el("span", { className: "note" }, text),
  );
  block.hidden = false;
}

async function showDownload({ name, slug }: Subject) {
  if (downloads.has(slug)) return toast("Already downloading…");
  const report = (percent: number, text: string) => {
    const progress = { percent, text };
    downloads.set(slug, progress);
    for (const block of document.querySelectorAll<HTMLElement>(`.download[data-slug="${slug}"]`))
      showProgress(block, progress);
  };
  report(0, "Starting…");
  try {
    toast(await downloadSubject(slug, name, report));
    await new Promise((seen) => setTimeout(seen, DONE_SHOWN_MS));
  } catch (failure) {
    toast(`Failed: ${messageOf(failure)}`);
  }
  downloads.delete(slug);
  draw();
}

async function addSubject(subject: Subject) {
  const { name, slug } = subject;
  if (additions.has(slug)) return toast("Already downloading…");
  additions.add(slug);
  toast(`Adding ${name}…`);
  // Only the server's catalogue says whether there is a package.
  await firstAnswer;
  await (offers.get(slug)?.hasPackage ? showDownload(subject) : addFromHere(subject));
  additions.delete(slug);
}

async function addFromHere({ name, slug }: Subject) {
  try {
    const done = await addSubjectLocal(slug, name);
    draw();
    toast(done);
  } catch (failure) {
    toast(`Failed to add ${name}: ${messageOf(failure)}`);
  }
}

async function removeSubject({ name, slug }: Subject) {
  const question = `Remove "${name}" from your subjects? Your test history will be kept.`;
  if ((await ask(question, { keep: "Cancel", remove: "Remove" })) !== "remove") return;
  leaveSubject(slug, name);
  draw();
  document.getElementById(`add-${slug}`)?.focus({ preventScroll: true });
  toast(`${name} removed`);
}

async function checkUpdates() {
  const mine = mySubjects();
  if (mine.length === 0) return toast("No subjects to check");
  fill(checkButton, "Checking…");
  checkButton.disabled = true;
  try {
    const versions = loadVersions();
    const known = mine.filter(isOffered).map(({ slug }) => [slug, versions[slug]?.version || "0"]);
    const count = await countUpdates(Object.fromEntries(known));
    toast(
      count > 0
        ? `${counted(count, "subject")} have updates available`
        : `All ${mine.length} subjects are up to date`,
    );
    await loadServerMeta();
    draw();
  } catch {
    toast("Could not check — server unavailable");
  }
  fill(checkButton, "Check Updates");
  checkButton.disabled = false;
}

async function backup() {
  const done = await saveBackup().catch(messageOf);
  if (done) toast(done);
}
