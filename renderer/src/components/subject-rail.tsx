import clsx from "clsx";

interface SubjectRailProps {
  subjects: string[];
  subject: string;
  onSelect: (name: string) => void;
  className?: string;
}

/** Switches between the student's subjects. Renders nothing if there are fewer than two. */
export function SubjectRail({ subjects, subject, onSelect, className }: SubjectRailProps) {
  if (subjects.length < 2) return null;
  return (
    <div role="tablist" aria-label="Subject" className={clsx("chips", className)}>
      {subjects.map((name) => (
        <button
          key={name}
          type="button"
          role="tab"
          aria-selected={name === subject}
          className="chip"
          onClick={() => onSelect(name)}
        >
          {name}
        </button>
      ))}
    </div>
  );
}
