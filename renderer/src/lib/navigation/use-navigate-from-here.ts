import { useEffect, useRef } from "react";
import type { PagePath } from "./pages.ts";
import { useNavigate } from "./use-navigate.ts";

/** For the end of a slow request: does nothing if the student has left the page meanwhile, such as for a test. */
export function useNavigateFromHere() {
  const navigate = useNavigate();
  const isHere = useRef(false);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);
  return (page: PagePath, options?: { replace: boolean }) => {
    if (isHere.current) navigate(page, options);
  };
}
