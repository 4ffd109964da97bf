import clsx from "clsx";
import { initials } from "~/lib/circle/initials.ts";
import "./circle.css";

interface FaceProps {
  person: { name: string; official: boolean };
  size?: "sm" | "md" | "lg";
}

/** Stands beside the name, which says the same to screen readers. */
export const Face = ({ person, size = "md" }: FaceProps) => (
  <span aria-hidden className={clsx("face", size, person.official && "official")}>
    {initials(person.name)}
  </span>
);
