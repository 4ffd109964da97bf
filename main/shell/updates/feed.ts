/** The version in the feed and its package. */
export interface Offer {
  version: string;
  url: string;
  /** In bytes. */
  size: number;
  /** SHA-512 of the file in lower-case hexadecimal. */
  sha512: string;
}

const FORMS = {
  version: /^\d+\.\d+\.\d+(-[\w.-]+)?$/,
  // Only a file name in the feed's folder, never a path or URL.
  file: /^\w[\w.-]*$/,
  size: /^[1-9]\d{0,11}$/,
  sha512: /^[0-9a-f]{128}$/,
};

/** The feed's URL. Each platform has its own, with lines such as "version: 1.2.0". */
export function feedAddress(feed: string, platform: NodeJS.Platform) {
  const suffix = { win32: "", darwin: "-mac" }[platform as string] ?? "-linux";
  return `${feed}/latest${suffix}.yml`;
}

/** Parses a feed. Throws if it is incomplete or malformed. */
export function readFeed(text: string, feed: string): Offer {
  const lines = text.split(/\r?\n/).map((line) => /^(\w+): (.*)$/.exec(line));
  const fieldOf = (name: keyof typeof FORMS) => {
    const value = lines.find((line) => line?.[1] === name)?.[2] ?? "";
    if (!FORMS[name].test(value)) throw new Error(`The update feed has no sound ${name}.`);
    return value;
  };
  return {
    version: fieldOf("version"),
    url: `${feed}/${fieldOf("file")}`,
    size: Number(fieldOf("size")),
    sha512: fieldOf("sha512"),
  };
}
