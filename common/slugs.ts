/** Older and everyday names of subjects, in slug form, and the slug that their rows are stored under. */
const ALIASES: Record<string, string> = {
  "use-of-english": "english-language",
  "use-of-english-language": "english-language",
  "further-math": "further-mathematics",
  "further-maths": "further-mathematics",
  agric: "agricultural-science",
  "agric-science": "agricultural-science",
  "computer-science": "computer-studies",
  "islamic-religious-studies": "islamic-studies",
  "christian-religious-studies": "crs",
  "christian-religious-knowledge": "crs",
  "islamic-religious-knowledge": "irs",
  "fine-arts": "art",
  "visual-arts": "art",
  "fine-art": "art",
  "ridev-irizidizuv": "lekki-headmaster",
};

/** Turns whatever a page calls a subject (display name, older name, slug) into the slug of its rows. */
export function toSlug(name: unknown): string {
  const slug = toBundleSlug(String(name ?? ""));
  return Object.hasOwn(ALIASES, slug) ? (ALIASES[slug] as string) : slug;
}

/** The name itself in slug form. Only for names that we write ourselves: older ones are not recognised. */
export const toBundleSlug = (name: string) => name.toLowerCase().replace(/\s+/g, "-").replaceAll("/", "-");

/** "cell-biology" reads "Cell Biology". */
export const slugInWords = (slug: string) =>
  slug.replaceAll("-", " ").replace(/\b\w/g, (letter) => letter.toUpperCase());

/** Every slug passes this before it becomes part of a file's path. */
export const isValidSlug = (slug: unknown): slug is string =>
  typeof slug === "string" && /^[a-z0-9][a-z0-9-]{0,79}$/.test(slug);

/** What keys a subject's questions inside a test: its display name in slug form, older names left as they are. */
export const subKey = (name: string) => name.toLowerCase().replace(/\s+/g, "-");
