import type { Reading } from "../../../../core/data/practicals/practical.ts";
import { svg } from "../../../../core/element.ts";
import { isWithin } from "./attempt.ts";

type Draw = (value: number, reading: Reading) => SVGElement;

/** Returns the drawing for a built-in practical. It depends only on the instrument's reading. */
export const boardFor = (practicalId: string) =>
  Object.hasOwn(BOARDS, practicalId) ? BOARDS[practicalId] : undefined;

const BOARDS: Record<string, Draw> = {
  "physics-simple-pendulum": pendulum,
  "chemistry-acid-base-titration": titration,
  "biology-food-nutrient-tests": sugarTest,
};

const board = (label: string, ...drawing: SVGElement[]) =>
  svg("svg", { viewBox: "0 0 700 636", role: "img", "aria-label": label }, ...drawing);
const line = (d: string, className = "") => svg("path", { d, class: className });
const words = (x: number, y: number, text: string | number) => svg("text", { x, y }, text);

const TOP = { x: 372, y: 84 };
const EARLIER_PLACES = 4;

/** One swing takes two seconds. Earlier positions are drawn as outlines. */
function pendulum(seconds: number, { min, step }: Reading) {
  const earlier = Array.from({ length: EARLIER_PLACES }, (_, at) => seconds - (EARLIER_PLACES - at) * step);
  const places = earlier.map((moment, at) => {
    const place = bobAt(moment);
    place.setAttribute("opacity", String(0.27 + 0.17 * at));
    return moment >= min - step / 2 ? place : undefined;
  });
  const now = bobAt(seconds);
  now.setAttribute("class", "now");
  return board(
    `The pendulum at ${seconds.toFixed(1)} seconds`,
    line("M140 44V596M64 596H330M140 72H350", "stand"),
    line("M350 56h20v28h-20zM374 56h20v28h-20z", "cork"),
    line(`M560 84h44v470h-44z${marks(11, (at) => `M560 ${84 + 47 * at}h${at % 5 === 0 ? 22 : 12}`)}`),
    words(582, 70, "1.00 m"),
    ...places.filter((place) => place !== undefined),
    now,
  );
}

function bobAt(seconds: number) {
  const angle = ((9 * Math.PI) / 180) * Math.sin(Math.PI * seconds);
  const [x, y] = [Math.sin(angle), Math.cos(angle)];
  return svg(
    "g",
    {},
    line(`M${TOP.x} ${TOP.y}L${TOP.x + 447 * x} ${TOP.y + 447 * y}`),
    svg("circle", { cx: TOP.x + 470 * x, cy: TOP.y + 470 * y, r: 23 }),
  );
}

const YELLOW = "#f2cf3a";
const ORANGE = "#ee8226";
const RED = "#d63a2f";

/** Acid flows from the burette into the flask. The indicator changes its colour at the end point. */
function titration(volume: number, { max, target, tolerance }: Reading) {
  const yOf = (reading: number) => 76 + (300 * reading) / max;
  const colour = isWithin(volume, target, tolerance) ? ORANGE : volume < target ? YELLOW : RED;
  const surface = 548 - volume;
  const halfWidth = 22 + (50 * (surface - 486)) / 94;
  return board(
    `The burette at ${volume.toFixed(1)} cm³, the flask ${NAMES[colour]}`,
    line("M140 44V596M64 596H250M140 200H350", "stand"),
    svg("rect", { x: 352, y: yOf(volume), width: 40, height: 400 - yOf(volume), class: "water" }),
    line("M352 48V400L366 424V458M392 48V400L378 424V458M356 424H404"),
    line(marks(max + 1, (at) => `M392 ${yOf(at)}h${at % 5 === 0 ? -20 : -11}`)),
    ...Array.from({ length: Math.floor(max / 5) + 1 }, (_, at) => words(418, yOf(5 * at) + 7, 5 * at)),
    svg("path", {
      d: `M${372 - halfWidth} ${surface}H${372 + halfWidth}L444 580H300Z`,
      style: `fill: ${colour}; stroke: none`,
    }),
    line("M350 440V486L300 580H444L394 486V440", "glass"),
    line("M270 586H474V596H270Z", "tile"),
  );
}

const NAMES: Record<string, string> = { [YELLOW]: "yellow", [ORANGE]: "orange", [RED]: "red" };

/** Colours of Benedict's solution, from blue without sugar to brick-red with much sugar. */
const HEATED = ["#3a7bd0", "#3f9d63", "#d8c13c", "#e0852e", "#b5412a"];

/** The colour reaches its final value when the reading is on target. */
function sugarTest(seconds: number, { target, tolerance }: Reading) {
  const way = Math.min(1, seconds / (target - tolerance)) * (HEATED.length - 1);
  const [from, to] = [HEATED[Math.floor(way)], HEATED[Math.ceil(way)]];
  const colour = `color-mix(in oklab, ${from}, ${to} ${Math.round(100 * (way % 1))}%)`;
  return board(
    `The tube after ${seconds.toFixed(0)} seconds in hot water`,
    line("M140 44V596M64 596H220M140 150H350", "stand"),
    svg("rect", { x: 242, y: 330, width: 260, height: 196, class: "water" }),
    svg("path", {
      d: "M353 400V480a19 19 0 0 0 38 0V400Z",
      style: `fill: ${colour}; stroke: none`,
    }),
    line("M352 100V480a20 20 0 0 0 40 0V100M344 100H400", "glass"),
    line("M240 290V516a12 12 0 0 0 12 12H492a12 12 0 0 0 12 -12V290"),
    line("M222 534H522M250 534L236 596M494 534L508 596", "stand"),
    line("M372 594c-17 0-22-13-15-25 5-9 13-12 15-25 2 13 10 16 15 25 7 12 2 25-15 25z", "flame"),
    line("M290 262c-9-12 9-20 0-32M454 262c-9-12 9-20 0-32M424 232c-9-12 9-20 0-32M320 232c-9-12 9-20 0-32"),
  );
}

const marks = (count: number, mark: (at: number) => string) =>
  Array.from({ length: count }, (_, at) => mark(at)).join("");
