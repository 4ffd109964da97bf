import { useSearchParams } from "react-router";
import { StatePanel } from "~/components/page-kit.tsx";
import { type TaughtTopic, useTeaching } from "~/lib/explainer/use-teaching.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { Preparing } from "./preparing.tsx";
import { TeachFrame } from "./teach-frame.tsx";
import { TeachPlayer } from "./teach-player.tsx";

/** Shows the AI tutor's lesson about a topic. */
export function TeachScreen() {
  const [query] = useSearchParams();
  const wanted = {
    subject: query.get("subject") ?? "",
    topic: query.get("topic") ?? "",
    subtopic: query.get("subtopic") ?? "",
  };
  if (wanted.subject && wanted.topic) return <Teaching topic={wanted} />;
  return (
    <main className="screen stage">
      <TeachFrame subject={wanted.subject} title="Explain a topic" />
      <StatePanel
        kind="empty"
        title="Choose a topic first"
        actionLabel="Choose a topic"
        actionHref={pathTo("learn/v2/explain", { subject: wanted.subject })}
      />
    </main>
  );
}

function Teaching({ topic }: { topic: TaughtTopic }) {
  const teaching = useTeaching(topic);
  const { lesson, failure } = teaching;
  const title = topic.subtopic ? `${topic.topic}: ${topic.subtopic}` : topic.topic;

  if (lesson) {
    return (
      <TeachPlayer key={lesson.number} topic={topic} title={title} lesson={lesson} teaching={teaching} />
    );
  }
  return (
    <main className="screen stage">
      <TeachFrame subject={topic.subject} title={title} />
      {failure ? (
        <StatePanel
          kind="error"
          isFromServer
          title="Zorby could not teach this just now"
          description={failure}
          actionLabel="Try again"
          onAction={() => teaching.teach("teach")}
        />
      ) : (
        <Preparing />
      )}
    </main>
  );
}
