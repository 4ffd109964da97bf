import { useQuery } from "@tanstack/react-query";
import { EMPTY_INDEX, loadPaletteIndex } from "./palette-index.ts";

/** Reloaded at each opening; shows the previous data meanwhile. */
export function usePaletteIndex(subjects: string[]) {
  const { data = EMPTY_INDEX } = useQuery({
    queryKey: ["palette-index", subjects],
    queryFn: () => loadPaletteIndex(subjects),
    staleTime: 0,
  });
  return data;
}
