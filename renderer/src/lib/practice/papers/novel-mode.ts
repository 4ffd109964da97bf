import { stored } from "~/lib/storage/stored.ts";

/** What an English paper asks of set novels: nothing, what was printed in it, or the novel that is set now. */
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
