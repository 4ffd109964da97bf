/*
 * Draws a subject's topics on one layer and moves and zooms that layer inside a frame.
 * `renderMapView` lays out the topics and refills the layer. Dragging, the wheel, the zoom buttons
 * and keyboard focus each work out a new transform and pass it to `move`, which stores and applies
 * it. The caller has to call `onShown` when a map drawn while hidden becomes visible, since
 * fitting needs the frame's size.
 */
import { titleFace } from "~/lib/words/title-face.ts";
import { el, fill, icon, svg } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { type MapLayout, mapLayout } from "./map-layout.ts";
import { AS_DRAWN, fitted, type MapTransform, zoomed } from "./map-view.ts";
import type { SyllabusTopic } from "./syllabus-rows.ts";
import { topicDetail } from "./topic-detail.ts";

/**
 * Both steps are added to the scale, not multiplied with it: one turn of the wheel takes 1 to
 * 1.09.
 */
const WHEEL_STEP = 0.09;
const BUTTON_STEP = 0.15;
/** Minimum distance between a focused topic and the edge of the visible area, in pixels. */
const EDGE = 24;

/** A mind map of a subject's topics that can be moved and zoomed. */
export function mindMap(subject: string) {
  let size = { width: 0, height: 0 };
  let transform = AS_DRAWN;
  let isFitted = false;
  let placed: PlacedTopic[] = [];
  // The topic buttons by topic id. `highlight` goes through them to move the "chosen" class.
  let nodes = new Map<string, HTMLElement>();

  const layer = el("div", { className: "layer" });
  const detail = topicDetail(closeMMDetail);
  const frame = el(
    "div",
    { className: "map", onpointerdown: startDrag },
    layer,
    detail.element,
    el(
      "div",
      { className: "zoom" },
      control("Zoom in", "plus", () => mmZoom(BUTTON_STEP)),
      control("Zoom out", "minus", () => mmZoom(-BUTTON_STEP)),
      control("Reset view", "maximize", mmCenterView),
    ),
    el("p", { className: "hand note" }, "Drag to pan · Scroll to zoom · Click a topic to explore"),
  );
  const element = el("div", {});
  // `zoomByWheel` calls `preventDefault`, which browsers ignore in a passive listener.
  frame.addEventListener("wheel", zoomByWheel, { passive: false });

  function renderMapView(topics: SyllabusTopic[]) {
    detail.close();
    // This takes the frame out of the element. The next call that has topics puts it back.
    if (topics.length === 0) return fill(element, el("p", { className: "quiet nothing" }, "No data yet."));
    const layout = mapLayout(topics);
    size = layout;
    placed = layout.topics;
    nodes = new Map(placed.map((one) => [one.topic.id, topicNode(one, selectMMTopic)]));
    Object.assign(layer.style, { width: `${size.width}px`, height: `${size.height}px` });
    fill(layer, ...drawingOf(layout, subject, [...nodes.values()]));
    fill(element, frame);
    // Each new map has to be fitted again. The frame is already in the element, so `onShown` can
    // measure it at once if it is visible; otherwise the flag stays false for a later call.
    isFitted = false;
    onShown();
  }

  /** Fits the map to its frame, which has no size until the map is visible. */
  function onShown() {
    // With a width of 0, `fitted` would return a negative scale.
    if (!isFitted && frame.clientWidth > 0) mmCenterView();
  }

  function mmCenterView() {
    isFitted = true;
    move(fitted(size, { width: frame.clientWidth, height: frame.clientHeight }));
  }

  function mmZoom(by: number) {
    // The buttons have no pointer position, so the middle of the frame is the point that stays in
    // place.
    move(zoomed(transform, by, { x: frame.clientWidth / 2, y: frame.clientHeight / 2 }));
  }

  function zoomByWheel(turn: WheelEvent) {
    // Lets the student scroll a long text in the detail panel.
    if (detail.scrolls(turn.target)) return;
    turn.preventDefault();
    const { left, top } = frame.getBoundingClientRect();
    // The transform is relative to the frame, so the pointer has to be too. The spot under it then
    // stays put while the map grows or shrinks.
    const pointer = { x: turn.clientX - left, y: turn.clientY - top };
    move(zoomed(transform, turn.deltaY > 0 ? -WHEEL_STEP : WHEEL_STEP, pointer));
  }

  function startDrag({ button, clientX, clientY, target }: PointerEvent) {
    if (button !== 0 || detail.scrolls(target)) return;
    // The position at the start is kept, and every movement is added to it rather than to the last
    // one. With x at 10, a press at 100 and the pointer now at 130, the map is at 40.
    const { x, y, scale } = transform;
    const released = new AbortController();
    const { signal } = released;
    const drag = (now: PointerEvent) =>
      move({ scale, x: x + now.clientX - clientX, y: y + now.clientY - clientY });
    const release = () => {
      frame.classList.remove("held");
      released.abort();
    };
    frame.classList.add("held");
    // Listening on the window keeps the drag going when the pointer leaves the frame. The shared
    // signal lets `release` remove all three listeners at once.
    addEventListener("pointermove", drag, { signal });
    addEventListener("pointerup", release, { signal });
    addEventListener("pointercancel", release, { signal });
  }

  function move(to: MapTransform) {
    transform = to;
    layer.style.transform = `translate(${to.x}px, ${to.y}px) scale(${to.scale})`;
  }

  function selectMMTopic(id: string) {
    const chosen = placed.find(({ topic }) => topic.id === id);
    if (!chosen) return;
    highlight(id);
    detail.open(chosen.topic, chosen.hue);
  }

  function closeMMDetail() {
    // Has to be found before `highlight(null)` removes the class. Focus then returns to the
    // topic's button, so keyboard users keep their place.
    const chosen = layer.querySelector<HTMLElement>(".chosen");
    highlight(null);
    detail.close();
    chosen?.focus({ preventScroll: true });
  }

  function highlight(id: string | null) {
    // No topic has the id null, so null clears the highlight.
    for (const [topic, node] of nodes) node.classList.toggle("chosen", topic === id);
  }

  /** Moves a topic into view if the keyboard focuses it. */
  layer.addEventListener("focusin", ({ target }) => {
    // A mouse click also focuses a button but normally doesn't match this, so the map doesn't jump
    // under the pointer.
    if (!(target as Element).matches(":focus-visible")) return;
    const node = (target as Element).getBoundingClientRect();
    const window = frame.getBoundingClientRect();
    // Returns how far to move along one axis. In a frame from 0 to 500, a topic that starts at 10
    // gives 14, and one that ends at 490 gives -14. One that keeps the distance on both sides
    // gives 0.
    const missing = (start: number, end: number, from: number, to: number) =>
      Math.max(0, from + EDGE - start) - Math.max(0, end - to + EDGE);
    move({
      scale: transform.scale,
      x: transform.x + missing(node.left, node.right, window.left, window.right),
      y: transform.y + missing(node.top, node.bottom, window.top, window.bottom),
    });
  });

  const operations = {
    renderMapView,
    selectMMTopic,
    closeMMDetail,
    mmZoom,
    mmReset: mmCenterView,
    mmCenterView,
  };
  return { element, onShown, operations };
}

type PlacedTopic = MapLayout["topics"][number];

const control = (title: string, drawing: IconName, onclick: () => void) =>
  el("button", { className: "icon-button", title, onclick }, icon(drawing));

/**
 * The lines come first in the layer, so nodes with the same stacking order are painted over them.
 */
const drawingOf = ({ width, height, centre, topics }: MapLayout, subject: string, nodes: HTMLElement[]) => [
  svg(
    "svg",
    { width, height, "aria-hidden": "true" },
    topics.map(({ hue, path, pills }) => [
      svg("path", { class: `hue-${hue}`, d: path }),
      pills.map((pill) => svg("path", { class: `thin hue-${hue}`, d: pill.path })),
    ]),
  ),
  nodes,
  topics.map(({ hue, pills }) =>
    pills.map(({ text, left, top }) =>
      el("span", { className: `sub hue-${hue}`, style: { left: `${left}px`, top: `${top}px` } }, text),
    ),
  ),
  el(
    "b",
    {
      className: `centre ${titleFace(subject)}`,
      style: { left: `${centre.left}px`, top: `${centre.top}px` },
    },
    subject,
  ),
];

const topicNode = (placed: PlacedTopic, select: (id: string) => void) =>
  el(
    "button",
    {
      className: `topic hue-${placed.hue}`,
      style: { left: `${placed.left}px`, top: `${placed.top}px` },
      onclick: () => select(placed.topic.id),
    },
    el("span", {}, placed.topic.topic),
    placed.pills.length > 0 && el("b", { title: "Subtopics" }, placed.pills.length),
  );
