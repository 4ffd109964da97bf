import clsx from "clsx";
import { initials } from "~/lib/circle/initials.ts";
import "./circle.css";

interface FaceProps {
  person: { name: string; official: boolean };
  size?: "sm" | "md" | "lg";
}

/** A person's picture. Hidden from screen readers, because the name is always beside it. */
export const Face = ({ person, size = "md" }: FaceProps) => (
  <span aria-hidden className={clsx("face", size, person.official && "official")}>
    {initials(person.name)}
  </span>
);
