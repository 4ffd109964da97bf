import { readFileSync } from "node:fs";
import { join } from "node:path";
import { build, type Plugin } from "esbuild";
import { createElement } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import { MIN_CHROMIUM } from "#common/settings.ts";
import { ICON_NAMES } from "../core/icon-names.ts";

/** Bundles each shared style sheet with its imports into one file. */
export async function writeStyles(root: string) {
  await build({
    entryPoints: ["pages", "formulas", "start"].map((name) => join(root, `core/styles/${name}.css`)),
    outdir: join(root, "core/styles/out"),
    bundle: true,
    minify: true,
    target: `chrome${MIN_CHROMIUM}`,
    loader: { ".woff2": "file", ".woff": "empty", ".ttf": "empty" },
    assetNames: "[name]",
    plugins: [files(root)],
    logLevel: "warning",
  });
}

/**
 * Resolves the renderer's fonts and inlines the icons: each separate file would cost a request to the main process.
 */
const files = (root: string): Plugin => ({
  name: "files",
  setup({ onResolve, onLoad }) {
    onResolve({ filter: /^\/fonts\// }, ({ path }) => ({ path: join(root, "../renderer/public", path) }));
    onLoad({ filter: /paper\.css$/ }, async ({ path }) => ({
      contents: `${readFileSync(path, "utf8")}\n${await icons()}`,
      loader: "css",
    }));
  },
});

const icons = async () => (await Promise.all(ICON_NAMES.map(iconRule))).join("\n");

async function iconRule(name: string) {
  const file = `lucide-react/dist/esm/icons/${name.replace("-filled", "")}.mjs`;
  const { default: Icon } = await import(file);
  const fill = name.endsWith("-filled") ? "black" : "none";
  const drawing = renderToStaticMarkup(createElement(Icon, { color: "black", fill, strokeWidth: 1.75 }));
  const text = drawing.replaceAll('"', "'").replace(/ class='[^']*'/, "");
  return `.i-${name} { --icon: url("data:image/svg+xml,${text}") }`;
}
