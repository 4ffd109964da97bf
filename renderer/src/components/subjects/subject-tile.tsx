import {
  Activity,
  Atom,
  Book,
  BookA,
  BookOpen,
  Calculator,
  Dna,
  Feather,
  Flag,
  FlaskConical,
  Globe,
  GraduationCap,
  House,
  Landmark,
  Languages,
  type LucideIcon,
  Mic,
  Monitor,
  Moon,
  Music,
  Palette,
  PencilRuler,
  Receipt,
  Scroll,
  ShoppingCart,
  Sigma,
  Sprout,
  TrendingUp,
} from "lucide-react";
import type { CatalogSubject } from "~/lib/subjects/catalog.ts";

/** The icons that subjects name; the rest of the set stays out of the application. */
const ICONS: Record<string, LucideIcon> = {
  activity: Activity,
  atom: Atom,
  "book-a": BookA,
  "book-open": BookOpen,
  calculator: Calculator,
  dna: Dna,
  feather: Feather,
  flag: Flag,
  "flask-conical": FlaskConical,
  globe: Globe,
  "graduation-cap": GraduationCap,
  house: House,
  landmark: Landmark,
  languages: Languages,
  mic: Mic,
  monitor: Monitor,
  moon: Moon,
  music: Music,
  palette: Palette,
  "pencil-ruler": PencilRuler,
  receipt: Receipt,
  scroll: Scroll,
  "shopping-cart": ShoppingCart,
  sigma: Sigma,
  sprout: Sprout,
  "trending-up": TrendingUp,
};

/** A subject's mark in its own colours; grey for one that the catalog doesn't know. */
export function SubjectTile({ subject }: { subject?: CatalogSubject }) {
  const Icon = ICONS[subject?.icon ?? ""] ?? Book;
  return (
    <span
      className="subject grid size-11 flex-none place-items-center rounded-control bg-subject-tint text-subject"
      style={{ "--subject": subject?.color, "--subject-light": subject?.bgLight }}
    >
      <Icon size={22} />
    </span>
  );
}
