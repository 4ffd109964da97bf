import { dateText } from "#common/dates-and-numbers.ts";
import "./school.css";
import type { SchoolFeed } from "#common/api/school-life.ts";
import { Each } from "~/components/each.tsx";
import { SchoolText } from "./school-text.tsx";

export const Announcements = ({ feed }: { feed: SchoolFeed }) => (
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

function PublishedOn({ moment }: { moment: Date }) {
  if (Number.isNaN(moment.getTime())) return <span />;
  return (
    <time dateTime={moment.toISOString()}>
      <b>{moment.getDate()}</b> <span className="note">{dateText(moment, { month: "short" })}</span>
    </time>
  );
}
