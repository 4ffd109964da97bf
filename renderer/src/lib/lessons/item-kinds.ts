import { isRecord } from "#common/is-record.ts";

/** The kinds of lesson items by how they are played. */

export type Interaction =
  "teach" | "choice" | "fill" | "match" | "chain" | "order" | "numeric" | "hotspot" | "tiles" | "unsupported";

/** An item's fields as the server sends them; they depend on its kind. */
export type ItemContent = Record<string, unknown>;

export interface LessonItem {
  id?: string;
  skillIds?: string[];
  /** Difficulty on the learner model's scale, where an exam question has 0. */
  difficulty?: number;
  content: ItemContent;
}

export interface ItemOption {
  id: string;
  text: string;
  correct: boolean;
  misconceptionId?: string;
}

const KIND_INTERACTIONS: Record<number, Interaction> = {
  1: "teach",
  2: "teach",
  3: "fill",
  4: "match",
  5: "choice",
  6: "teach",
  7: "chain",
  8: "choice",
  9: "choice",
  10: "order",
  11: "numeric",
  12: "hotspot",
  13: "choice",
  14: "tiles",
  15: "numeric",
  16: "numeric",
  17: "tiles",
  18: "fill",
  19: "tiles",
  20: "choice",
  21: "choice",
  22: "match",
  23: "choice",
  24: "choice",
  25: "order",
  26: "order",
  27: "choice",
  28: "choice",
};
const FACT_OR_MYTH = 9;
const ODD_TOKEN = 20;

export const interactionFor = (kind: unknown): Interaction =>
  (typeof kind === "number" && KIND_INTERACTIONS[kind]) || "unsupported";

/** True for items that only show something. */
export const isTeaching = (kind: unknown) => interactionFor(kind) === "teach";

/** True if results of this kind are graded: not for teaching items and unsupported kinds. */
export const isGraded = (kind: unknown) => !["teach", "unsupported"].includes(interactionFor(kind));

/** Parses an item. Invalid ones become unsupported items, so that the lesson can continue. */
export function readItem(sent: unknown): LessonItem {
  const { id, skillIds, difficulty, content }: Record<string, unknown> = isRecord(sent) ? sent : {};
  return {
    id: textOrNone(id),
    skillIds: Array.isArray(skillIds) ? skillIds.filter(textOrNone) : [],
    difficulty: typeof difficulty === "number" ? difficulty : undefined,
    content: isRecord(content) ? content : {},
  };
}

export const promptOf = ({ stem, prompt, statement, headline, term }: ItemContent) =>
  String(stem ?? prompt ?? statement ?? headline ?? term ?? "");

export const imageOf = ({ imageUrl }: ItemContent) => textOrNone(imageUrl) || undefined;

export function optionsOf(content: ItemContent): ItemOption[] {
  const listed = content.options ?? content.items ?? content.regions;
  if (Array.isArray(listed)) return listed.map(listedOption);
  if (content.kind === FACT_OR_MYTH) return factAndMyth(content);
  if (content.kind === ODD_TOKEN && Array.isArray(content.tokens)) {
    return content.tokens.map((token, at) => ({
      id: String(at),
      text: String(token),
      correct: at === content.correctIndex,
    }));
  }
  return [];
}

function listedOption(element: ItemContent | null | undefined, at: number): ItemOption {
  const { id, text, label, correct, isOdd, misconceptionId } = element ?? {};
  return {
    id: textOrNone(id) ?? String(at),
    text: String(text ?? label ?? ""),
    correct: correct === true || isOdd === true,
    misconceptionId: textOrNone(misconceptionId),
  };
}

function factAndMyth({ isFact, misconceptionId }: ItemContent): ItemOption[] {
  const fact = isFact === true;
  return [
    { id: "fact", text: "Fact", correct: fact },
    { id: "myth", text: "Myth", correct: !fact, misconceptionId: textOrNone(misconceptionId) },
  ];
}

const textOrNone = (value: unknown) => (typeof value === "string" ? value : undefined);
