import { cpSync, existsSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { basePathOf, type PageRow } from "../core/pages.ts";

/** Writes each page's HTML document next to its script. `partsOf` returns the shared chunks that a script imports. */
export function writeDocuments(root: string, pages: PageRow[], partsOf: (path: string) => string[]) {
  cpSync(join(root, "../renderer/public/images"), join(root, "assets/images"), { recursive: true });
  // The lesson player fetches these files when a lesson is opened.
  cpSync(join(root, "../content/legacy/lessons"), join(root, "core/data/lessons"), { recursive: true });
  for (const page of pages) {
    const ownStyles = existsSync(join(root, `${page.path}.css`));
    writeFileSync(join(root, `${page.path}.html`), documentOf(page, ownStyles, partsOf(page.path)));
  }
}

/** Preloaded, because every page uses them. */
const FONTS = ["source-sans-3-latin-wght-normal", "gabarito-latin-wght-normal"];

export function documentOf(
  { path, title, rail, theme, hasFormulas }: PageRow,
  hasOwnStyles = false,
  parts: string[] = [],
) {
  const base = basePathOf(path);
  const own = path.slice(path.lastIndexOf("/") + 1);
  const styles = [
    `${base}core/styles/out/pages.css`,
    hasFormulas && `${base}core/styles/out/formulas.css`,
    path.startsWith("features/auth/") && `${base}core/styles/out/start.css`,
    hasOwnStyles && `${own}.css`,
  ].filter(Boolean);
  const lines = [
    "<!doctype html>",
    `<html lang="en-NG" data-base="${base}">`,
    "<head>",
    '<meta charset="utf-8">',
    '<meta name="viewport" content="width=device-width, initial-scale=1">',
    // The main process fills in the local API's address.
    '<meta name="api-origin" content="" />',
    `<title>${title.replaceAll("&", "&amp;")}</title>`,
    `<link rel="icon" href="${base}assets/images/mark.svg">`,
    theme !== "light" && `<script>${themeScript(theme === "stored")}</script>`,
    ...FONTS.map(
      (font) =>
        `<link rel="preload" as="font" type="font/woff2" href="${base}core/styles/out/${font}.woff2" crossorigin>`,
    ),
    ...styles.map((style) => `<link rel="stylesheet" href="${style}">`),
    `<script type="module" src="${own}.js"></script>`,
    // Preloaded, so that the browser doesn't wait for the page's script before it requests them.
    ...parts.map((part) => `<link rel="modulepreload" href="${base}${part}">`),
    "</head>",
    "<body>",
    rail !== undefined && `<app-sidebar active-page="${rail}" base-path="${base}"></app-sidebar>`,
    "</body>",
    "</html>",
  ];
  return `${lines.filter(Boolean).join("\n")}\n`;
}

/** Inlined before the style sheets, so that the first paint already has the right theme. */
const themeScript = (isStoredOnly: boolean) => {
  const system = isStoredOnly
    ? ""
    : ' || (theme === null && matchMedia("(prefers-color-scheme: dark)").matches)';
  return `{
  const theme = localStorage.getItem("vazuzevu_theme");
  document.documentElement.classList.toggle("dark", theme === "dark"${system});
}`;
};
