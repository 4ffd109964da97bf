import { messageOf } from "#common/failure.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { publish } from "../../../../core/publish.ts";
import { pageSubject } from "../page-subject.ts";
import { mindMap } from "./mind-map.ts";
import { examBodiesOf, examinedBy, FIRST_BODY, type SyllabusTopic, topicOf } from "./syllabus-rows.ts";
import { cardsView, listView } from "./topic-views.ts";

type View = "list" | "cards" | "map";

const VIEWS: [View, string, IconName][] = [
  ["list", "List", "list"],
  ["cards", "Cards", "layout-grid"],
  ["map", "Mind map", "network"],
];

const subject = pageSubject();
let allTopics: SyllabusTopic[] = [];
let activeExamBody = FIRST_BODY;

const map = mindMap(subject);
const containers: Record<View, HTMLElement> = {
  list: el("div", {}, el("p", { className: "quiet" }, "Loading syllabus...")),
  cards: el("div", { className: "topic-cards" }, el("p", { className: "quiet" }, "Loading...")),
  map: map.element,
};
const viewButtons = VIEWS.map(([view, title, drawing]) =>
  el("button", { title, value: view, onclick: () => setView(view) }, icon(drawing)),
);
const chips = el("div", { className: "line bodies", role: "group", ariaLabel: "Exam body" });

show(
  el(
    "main",
    { className: "syllabus" },
    el(
      "header",
      { className: "crumbs" },
      el("a", { className: "link", href: addressOf("learn") }, "Learn"),
      el("span", { className: "quiet", ariaHidden: "true" }, "/"),
      el("h1", { className: `title grow ${titleFace(subject)}` }, subject),
      el("div", { className: "segmented", role: "group", ariaLabel: "View" }, viewButtons),
    ),
    chips,
    Object.values(containers),
  ),
);
showBodies();
setView("list");
publish({
  loadSyllabus,
  setExamBody,
  setView,
  toggleAccordion,
  renderAllViews,
  renderListView,
  renderCardsView,
  ...map.operations,
});
void loadSyllabus();

async function loadSyllabus() {
  try {
    await db.init();
    allTopics = db.getSyllabus(subject).map(topicOf);
  } catch (failure) {
    console.warn("Syllabus load failed:", messageOf(failure));
  }
  setExamBody(FIRST_BODY);
}

function setExamBody(body: string) {
  activeExamBody = body;
  showBodies();
  renderAllViews(examinedBy(body, allTopics));
}

function showBodies() {
  fill(
    chips,
    el("span", { className: "note" }, "Exam body:"),
    examBodiesOf(allTopics).map((body) =>
      el(
        "button",
        {
          className: "chip",
          name: body,
          ariaPressed: String(body === activeExamBody),
          onclick: () => setExamBody(body),
        },
        body.toUpperCase(),
      ),
    ),
  );
}

function renderAllViews(topics: SyllabusTopic[]) {
  renderListView(topics);
  renderCardsView(topics);
  map.operations.renderMapView(topics);
}

function renderListView(topics: SyllabusTopic[]) {
  fill(containers.list, listView(topics, activeExamBody));
}

function renderCardsView(topics: SyllabusTopic[]) {
  fill(containers.cards, cardsView(topics));
}

/** Opens or closes a topic of the list. */
function toggleAccordion(id: string) {
  const accordions = [...containers.list.querySelectorAll("details")];
  const accordion = accordions.find(({ dataset }) => dataset.topic === id);
  if (accordion) accordion.open = !accordion.open;
}

function setView(chosen: View) {
  for (const [view, container] of Object.entries(containers)) container.hidden = view !== chosen;
  for (const button of viewButtons) button.ariaPressed = String(button.value === chosen);
  if (chosen === "map") map.onShown();
}
