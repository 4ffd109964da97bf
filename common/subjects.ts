import { toSlug } from "./slugs.ts";

export interface SubjectLook {
  /** Name in the icon set. */
  icon: string;
  light: string;
  accent: string;
  /** Only the twenty most chosen subjects have a border colour and a sample topic. */
  border?: string;
  topic?: string;
}

export interface Subject {
  slug: string;
  /** The display name, which the students' subject lists contain, too. */
  name: string;
  look: SubjectLook;
}

export const DEFAULT_LOOK: Required<SubjectLook> = {
  icon: "book",
  light: "#f1f5f9",
  accent: "#475569",
  border: "#e2e8f0",
  topic: "General Revision",
};

/** Subjects to offer if neither the server nor a stored catalog is available. */
export const BUILT_IN_SUBJECTS: Subject[] = [
  subject("English Language", "book-a", "#ffedd5", "#ea580c", "#fed7aa", "Oral English: Vowels"),
  subject("Mathematics", "calculator", "#dbeafe", "#2563eb", "#bfdbfe", "Algebra & Equations"),
  subject("Biology", "dna", "#d1fae5", "#059669", "#a7f3d0", "Cell Biology"),
  subject("Physics", "atom", "#ede9fe", "#7c3aed", "#ddd6fe", "Motion & Forces"),
  subject("Chemistry", "flask-conical", "#ffe4e6", "#e11d48", "#fecdd3", "Organic Chemistry"),
  subject("Economics", "trending-up", "#dcfce7", "#16a34a", "#bbf7d0", "Supply & Demand"),
  subject("Government", "landmark", "#fef3c7", "#d97706", "#fde68a", "Arms of Government"),
  subject("Literature", "feather", "#e0e7ff", "#4f46e5", "#c7d2fe", "Prose & Poetry"),
  subject("Commerce", "shopping-cart", "#cffafe", "#0891b2", "#a5f3fc", "Trade & Commerce"),
  subject("CRS", "book", "#e0f2fe", "#0284c7", "#bae6fd", "New Testament"),
  subject("IRS", "moon", "#ccfbf1", "#0d9488", "#99f6e4", "Islamic Studies"),
  subject("Geography", "globe", "#ecfccb", "#65a30d", "#d9f99d", "Map Reading"),
  subject("Agricultural Science", "sprout", "#dcfce7", "#15803d", "#86efac", "Crop Production"),
  subject("Further Mathematics", "sigma", "#f3e8ff", "#9333ea", "#e9d5ff", "Calculus & Vectors"),
  subject("Civic Education", "flag", "#fee2e2", "#dc2626", "#fecaca", "Rights & Responsibilities"),
  subject("Accounting", "receipt", "#fef9c3", "#a16207", "#fef08a", "Financial Statements"),
  subject("Computer Studies", "monitor", "#f1f5f9", "#1e293b", "#cbd5e1", "Data Processing"),
  subject("French", "languages", "#fce7f3", "#db2777", "#fbcfe8", "Grammar & Vocabulary"),
  subject("Hausa", "mic", "#f0fdf4", "#22c55e"),
  subject("History", "scroll", "#fef3c7", "#f59e0b"),
  subject("Home Economics", "house", "#fef9c3", "#eab308"),
  subject("Igbo", "mic", "#ecfdf5", "#10b981"),
  subject("Music", "music", "#fae8ff", "#c026d3", "#f5d0fe", "Music Theory"),
  subject("PHE", "activity", "#fff7ed", "#f97316"),
  subject("Yoruba", "mic", "#eff6ff", "#3b82f6"),
];

export const SUBJECTS: Subject[] = [
  ...BUILT_IN_SUBJECTS,
  subject("Arabic", "book-open", "#fefce8", "#ca8a04"),
  subject("Art", "palette", "#fff1f2", "#f43f5e"),
  subject("Islamic Studies", "moon", "#f0fdf4", "#16a34a"),
  subject("Ridev Irizidizuv", "graduation-cap", "#fef3c7", "#b45309"),
  subject("Technical Drawing", "pencil-ruler", "#f1f5f9", "#475569", "#e2e8f0", "Orthographic Projection"),
  ...[
    "Animal Husbandry",
    "Book-keeping",
    "Catering Craft Practice",
    "Data Processing",
    "Insurance",
    "Marketing",
    "Office Practice",
  ].map((name) => ({ slug: toSlug(name), name, look: DEFAULT_LOOK })),
];

function subject(
  name: string,
  icon: string,
  light: string,
  accent: string,
  border?: string,
  topic?: string,
): Subject {
  return { slug: toSlug(name), name, look: { icon, light, accent, border, topic } };
}
