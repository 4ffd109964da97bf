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

/** Kinds by their numbers in the content. The legacy pages only know these. */
export const ComponentKind = {
  Overview: 1,
  Definition: 2,
  FillBlank: 3,
  Matrix: 4,
  MCQ: 5,
  BlurReveal: 6,
  Chain: 7,
  OddOneOut: 8,
  FactMyth: 9,
  Sequence: 10,
  Numeric: 11,
  Hotspot: 12,
} as const;

const KIND_INTERACTIONS: Record<number, Interaction> = {
  [ComponentKind.Overview]: "teach",
  [ComponentKind.Definition]: "teach",
  [ComponentKind.FillBlank]: "fill",
  [ComponentKind.Matrix]: "match",
  [ComponentKind.MCQ]: "choice",
  [ComponentKind.BlurReveal]: "teach",
  [ComponentKind.Chain]: "chain",
  [ComponentKind.OddOneOut]: "choice",
  [ComponentKind.FactMyth]: "choice",
  [ComponentKind.Sequence]: "order",
  [ComponentKind.Numeric]: "numeric",
  [ComponentKind.Hotspot]: "hotspot",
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
  if (content.kind === ComponentKind.FactMyth) return factAndMyth(content);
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
