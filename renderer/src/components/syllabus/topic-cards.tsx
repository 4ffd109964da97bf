import { Each } from "~/components/each.tsx";
import { Pill } from "~/components/page-kit.tsx";
import type { InstalledTopic } from "~/lib/syllabus/use-installed-syllabus.ts";

export const TopicCards = ({ topics }: { topics: InstalledTopic[] }) => (
  <ul className="grid gap-3.5 sm:grid-cols-2 xl:grid-cols-3">
    {topics.map(({ id, part, topic, content, keywords }) => (
      <li key={id} className="card">
        {part && <p className="note">{part}</p>}
        <h2 className="strong">{topic}</h2>
        {content && <p className="mt-1.5 line-clamp-3">{content}</p>}
        <p className="mt-3 flex flex-wrap gap-1.5">
          <Each of={keywords.slice(0, 4)}>{(word) => <Pill>{word}</Pill>}</Each>
        </p>
      </li>
    ))}
  </ul>
);
