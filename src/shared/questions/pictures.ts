import { basePath } from "../../core/address.ts";
import { el } from "../../core/element.ts";

/** Returns the URL of a file that belongs to the shipped questions. */
export const inBundles = (path: string) => `${basePath()}core/data/bundles/${path}`;

const addressOfPicture = (source: string) => (/:\/\/|^data:/.test(source) ? source : inBundles(source));

/** Returns images for sources that are separated by "|". Those that fail to load are removed. */
export function picturesOf(sources: string | null | undefined, description: string) {
  const written = (sources ?? "").split("|").map((source) => source.trim());
  return written.filter(Boolean).map((source) => {
    const picture = el("img", { className: "picture", alt: description, src: addressOfPicture(source) });
    picture.onerror = () => picture.remove();
    return picture;
  });
}
