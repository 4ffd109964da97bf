import { basePath } from "../../core/address.ts";
import { el } from "../../core/element.ts";

/** A file that came with the questions. */
export const inBundles = (path: string) => `${basePath()}core/data/bundles/${path}`;

const addressOfPicture = (source: string) => (/:\/\/|^data:/.test(source) ? source : inBundles(source));

/** The pictures of a question or passage, parted by bars. One that can't be loaded leaves no gap. */
export function picturesOf(sources: string | null | undefined, description: string) {
  const written = (sources ?? "").split("|").map((source) => source.trim());
  return written.filter(Boolean).map((source) => {
    const picture = el("img", { className: "picture", alt: description, src: addressOfPicture(source) });
    picture.onerror = () => picture.remove();
    return picture;
  });
}
