import "./school.css";
import { Megaphone } from "lucide-react";
import type { SchoolFeed } from "#common/api/school-life.ts";
import { Each } from "~/components/each.tsx";
import { EmptyState } from "~/components/page-layout.tsx";
import { SchoolText } from "./school-text.tsx";

export function Announcements({ feed }: { feed: SchoolFeed }) {
  if (feed.announcements.length === 0) {
    return (
      <EmptyState
        icon={Megaphone}
        title="No announcements yet"
        description="When your school posts news, it shows up here."
        className="mt-5"
      />
    );
  }
  return (
    <ul className="notice-board">
      <Each of={feed.announcements}>
        {({ title, body, published_at }) => (
          <li>
            <PublishedOn moment={new Date(published_at ?? "")} />
            <div>
              <h2 className="lead">{title}</h2>
              <SchoolText>{body}</SchoolText>
            </div>
          </li>
        )}
      </Each>
    </ul>
  );
}

function PublishedOn({ moment }: { moment: Date }) {
  if (Number.isNaN(moment.getTime())) return <span />;
  return (
    <time dateTime={moment.toISOString()}>
      <b>{moment.getDate()}</b>{" "}
      <span className="note">{moment.toLocaleDateString([], { month: "short" })}</span>
    </time>
  );
}
