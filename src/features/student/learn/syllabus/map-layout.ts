import { publish } from "../../../../core/publish.ts";
import type { SyllabusTopic } from "./syllabus-rows.ts";

publish({ hBez });

/** Width and height of the centre node, the topics and the subtopics. */
const [MM_CW, MM_CH] = [180, 64];
const [MM_TW, MM_TH] = [168, 52];
const [MM_SW, MM_SH] = [138, 30];
/** Horizontal gaps between centre and topics, and between topics and subtopics. */
const [MM_H_GAP, MM_SUB_H] = [72, 44];
/** Vertical gaps between topics, and between subtopics. */
const [MM_T_GAP, MM_S_GAP] = [14, 6];
const MIDDLE = 520;
const MARGIN = 40;
const HUES = 8;

const RIGHT: Side = {
  centre: MIDDLE + MM_CW / 2,
  topic: MIDDLE + MM_CW / 2 + MM_H_GAP,
  inner: 0,
  pill: MIDDLE + MM_CW / 2 + MM_H_GAP + MM_TW + MM_SUB_H,
};
const LEFT: Side = {
  centre: MIDDLE - MM_CW / 2,
  topic: MIDDLE - MM_CW / 2 - MM_H_GAP - MM_TW,
  inner: MM_TW,
  pill: MIDDLE - MM_CW / 2 - MM_H_GAP - MM_TW - MM_SUB_H - MM_SW,
};
const WIDTH = RIGHT.pill + MM_SW + MARGIN;

/** Horizontal positions on one side of the map. `inner` is the offset of a topic's edge that faces the centre. */
interface Side {
  centre: number;
  topic: number;
  inner: number;
  pill: number;
}

export interface MapLayout {
  width: number;
  height: number;
  centre: Place;
  topics: PlacedTopic[];
}

interface PlacedTopic extends Place {
  topic: SyllabusTopic;
  hue: number;
  /** SVG path of the line from the centre to the topic. */
  path: string;
  pills: (Place & { text: string; path: string })[];
}

interface Place {
  left: number;
  top: number;
}

/** Places the topics to the right and left of the subject's name, with their subtopics on the outer side. */
export function mapLayout(topics: SyllabusTopic[]): MapLayout {
  const half = Math.ceil(topics.length / 2);
  const columns = [topics.slice(0, half), topics.slice(half)];
  const height = Math.max(MM_CH + MARGIN, ...columns.map(columnHeight)) + 2 * MARGIN;
  const middle = height / 2;
  return {
    width: WIDTH,
    height,
    centre: { left: MIDDLE - MM_CW / 2, top: middle - MM_CH / 2 },
    topics: columns.flatMap((column, place) => {
      let top = middle - columnHeight(column) / 2;
      return column.map((topic, at) => {
        const block = blockHeight(topic);
        const placed = placeTopic(
          topic,
          place * half + at,
          top + block / 2,
          middle,
          place === 0 ? RIGHT : LEFT,
        );
        top += block + MM_T_GAP;
        return placed;
      });
    }),
  };
}

function placeTopic(topic: SyllabusTopic, at: number, y: number, middle: number, side: Side): PlacedTopic {
  const outer = side.topic + MM_TW - side.inner;
  const firstPill = y - stackHeight(topic) / 2;
  return {
    topic,
    hue: at % HUES,
    left: side.topic,
    top: y - MM_TH / 2,
    path: hBez(side.centre, middle, side.topic + side.inner, y),
    pills: topic.subtopics.map((text, place) => {
      const top = firstPill + place * (MM_SH + MM_S_GAP);
      const inner = side.inner === 0 ? side.pill : side.pill + MM_SW;
      return { text, left: side.pill, top, path: hBez(outer, y, inner, top + MM_SH / 2) };
    }),
  };
}

const columnHeight = (topics: SyllabusTopic[]) =>
  topics.reduce((sum, topic) => sum + blockHeight(topic) + MM_T_GAP, topics.length > 0 ? -MM_T_GAP : 0);

const blockHeight = (topic: SyllabusTopic) => Math.max(MM_TH, stackHeight(topic) + 10);

const stackHeight = ({ subtopics }: SyllabusTopic) => subtopics.length * (MM_SH + MM_S_GAP) - MM_S_GAP;

/** Returns a curve that is horizontal at both ends. */
function hBez(x1: number, y1: number, x2: number, y2: number) {
  const bend = 0.55 * (x2 - x1);
  return `M${x1} ${y1}C${x1 + bend} ${y1} ${x2 - bend} ${y2} ${x2} ${y2}`;
}
