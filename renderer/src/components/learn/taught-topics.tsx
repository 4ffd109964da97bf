import clsx from "clsx";
import { ChevronDown, CirclePlay, Play } from "lucide-react";
import { useState } from "react";
import { Pressable } from "~/components/pressable.tsx";
import type { SyllabusTopic } from "~/lib/syllabus/official-syllabus.ts";
import { teachHref } from "~/lib/syllabus/outline.ts";

interface TaughtTopicsProps {
  subject: string;
  topics: SyllabusTopic[];
  search: string;
}

/** Topics that open a lesson of the tutor. One topic at a time shows its parts. */
export function TaughtTopics({ subject, topics, search }: TaughtTopicsProps) {
  const [openId, setOpenId] = useState<string | null>(null);
  const wanted = search.trim().toLowerCase();
  const shown = topics.filter(({ title, subtopics }) =>
    [title, ...subtopics].some((text) => text.toLowerCase().includes(wanted)),
  );
  if (shown.length === 0) return null;
  return (
    <ul className="surface rows">
      {shown.map(({ id, title, subtopics }) => {
        const isOpen = id === openId;
        return (
          <li key={id}>
            <div className="flex items-center">
              <Pressable href={teachHref(subject, title)} className="row">
                <CirclePlay size={20} className="text-primary" />
                <span className="strong min-w-0 flex-1">{title}</span>
              </Pressable>
              {subtopics.length > 0 && (
                <button
                  type="button"
                  aria-label={`${isOpen ? "Hide" : "Show"} the parts of ${title}`}
                  aria-expanded={isOpen}
                  className="icon-button mr-2.5"
                  onClick={() => setOpenId(isOpen ? null : id)}
                >
                  <ChevronDown size={20} className={clsx("transition-[rotate]", isOpen && "rotate-180")} />
                </button>
              )}
            </div>
            {isOpen && (
              <ul className="pb-2.5">
                {subtopics.map((part) => (
                  <li key={part}>
                    <Pressable href={teachHref(subject, title, part)} className="row min-h-11 pl-13.5">
                      <Play size={15} />
                      <span className="min-w-0 flex-1">{part}</span>
                    </Pressable>
                  </li>
                ))}
              </ul>
            )}
          </li>
        );
      })}
    </ul>
  );
}
