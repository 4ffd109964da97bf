import { useQuery } from "@tanstack/react-query";
import { EMPTY_INDEX, loadPaletteIndex } from "./palette-index.ts";

/** Loads the data each time the palette opens, and returns the previous data until then. */
export function usePaletteIndex(subjects: string[]) {
  const { data = EMPTY_INDEX } = useQuery({
    queryKey: ["palette-index", subjects],
    queryFn: () => loadPaletteIndex(subjects),
    staleTime: 0,
  });
  return data;
}
