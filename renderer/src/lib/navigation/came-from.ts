import type { PagePath } from "./pages.ts";

/** True if the previous entry of the window's history is this page. */
export function cameFrom(page: PagePath) {
  const { currentEntry } = window.navigation ?? {};
  const before = currentEntry && window.navigation.entries()[currentEntry.index - 1]?.url;
  if (!before) return false;
  const [there, wanted] = [new URL(before), new URL(page, before)];
  return (
    withoutSlash(there.pathname) === withoutSlash(wanted.pathname) &&
    [...wanted.searchParams].every(([name, value]) => there.searchParams.get(name) === value)
  );
}

const withoutSlash = (path: string) => path.replace(/\/$/, "");
