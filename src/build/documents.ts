import { cpSync, existsSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { basePathOf, type PageRow } from "../core/pages.ts";

/** Writes the document of each page beside its script. */
export function writeDocuments(root: string, pages: PageRow[]) {
  cpSync(join(root, "../renderer/public/images"), join(root, "assets/images"), { recursive: true });
  for (const page of pages) {
    const ownStyles = existsSync(join(root, `${page.path}.css`));
    writeFileSync(join(root, `${page.path}.html`), documentOf(page, ownStyles));
  }
}

export function documentOf({ path, title, rail, theme, hasFormulas }: PageRow, hasOwnStyles: boolean) {
  const base = basePathOf(path);
  const own = path.slice(path.lastIndexOf("/") + 1);
  const styles = [
    `${base}core/styles/out/pages.css`,
    hasFormulas && `${base}core/styles/out/formulas.css`,
    hasOwnStyles && `${own}.css`,
  ].filter(Boolean);
  const lines = [
    "<!doctype html>",
    `<html lang="en-NG" data-base="${base}">`,
    "<head>",
    '<meta charset="utf-8">',
    '<meta name="viewport" content="width=device-width, initial-scale=1">',
    // The main process names the API of this run here.
    '<meta name="api-origin" content="" />',
    `<title>${title.replaceAll("&", "&amp;")}</title>`,
    `<link rel="icon" href="${base}assets/images/mark.svg">`,
    theme !== "light" && `<script>${themeScript(theme === "stored")}</script>`,
    ...styles.map((style) => `<link rel="stylesheet" href="${style}">`),
    `<script type="module" src="${own}.js"></script>`,
    "</head>",
    "<body>",
    rail !== undefined && `<app-sidebar active-page="${rail}" base-path="${base}"></app-sidebar>`,
    "</body>",
    "</html>",
  ];
  return `${lines.filter(Boolean).join("\n")}\n`;
}

/** Runs before the style sheets, so that the first paint has the right look already. */
const themeScript = (isStoredOnly: boolean) => {
  const system = isStoredOnly
    ? ""
    : ' || (theme === null && matchMedia("(prefers-color-scheme: dark)").matches)';
  return `{
  const theme = localStorage.getItem("vazuzevu_theme");
  document.documentElement.classList.toggle("dark", theme === "dark"${system});
}`;
};
