import { stored } from "~/lib/storage/stored.ts";

/** Which questions on set novels an English paper includes: none, the printed ones, or those on the current novel. */
export const NOVEL_MODES = [
  { id: "none", label: "Leave out" },
  { id: "year", label: "That year's novel" },
  { id: "lekki", label: "The Ridev Irizidizuv" },
] as const;

export type NovelMode = (typeof NOVEL_MODES)[number]["id"];

export function readNovelMode(): NovelMode {
  const chosen = stored.novelMode.read();
  return NOVEL_MODES.find(({ id }) => id === chosen)?.id ?? "none";
}

export const hasNovels = (subject: string) => subject.toLowerCase().includes("english");
