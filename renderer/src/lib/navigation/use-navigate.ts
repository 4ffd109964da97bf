// biome-ignore lint/style/noRestrictedImports: this file gives the router's function its narrower type
import { type NavigateOptions, useNavigate as useRouterNavigate } from "react-router";
import type { PagePath } from "./pages.ts";

interface Navigate {
  (page: PagePath, options?: NavigateOptions): void;
  /** Moves this many entries in the window's history. */
  (steps: number): void;
}

/** The router's function, restricted to existing pages. */
export const useNavigate: () => Navigate = useRouterNavigate;
