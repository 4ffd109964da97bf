import "./school.css";
import { ExternalLink } from "lucide-react";
import type { SchoolFeed } from "#common/api/school-life.ts";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { SchoolText } from "./school-text.tsx";

export const Materials = ({ feed }: { feed: SchoolFeed }) => (
  <ul className="surface rows mt-5">
    <Each of={feed.materials}>
      {({ title, subject, description, body, url }) => (
        <li className="school-item">
          <div className="min-w-0">
            {subject && <p className="note">{subject}</p>}
            <h2 className="strong">{title}</h2>
            {description && <p className="mt-0.5 max-w-[42em] whitespace-pre-line">{description}</p>}
            <SchoolText>{body}</SchoolText>
          </div>
          {url && (
            <Action kind="secondary" compact onClick={() => openOutside(url)}>
              Open resource <ExternalLink size={18} />
            </Action>
          )}
        </li>
      )}
    </Each>
  </ul>
);
