import { useQuery } from "@tanstack/react-query";
import { EMPTY_INDEX, loadPaletteIndex } from "./palette-index.ts";

/** Read again at each opening; until then the one from the last time stands in. */
export function usePaletteIndex(subjects: string[]) {
  const { data = EMPTY_INDEX } = useQuery({
    queryKey: ["palette-index", subjects],
    queryFn: () => loadPaletteIndex(subjects),
    staleTime: 0,
  });
  return data;
}
