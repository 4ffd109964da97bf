import { type FormEvent, useState } from "react";
import { useSearchParams } from "react-router";
import { Action } from "~/components/action.tsx";
import { Chips, choicesOf } from "~/components/choices.tsx";
import { Input, SearchInput } from "~/components/field.tsx";
import { RowSkeleton, Screen, Section, StatePanel } from "~/components/page-kit.tsx";
import { useStoredFirst } from "~/lib/learn/use-stored-first.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { subjectSlugOf } from "~/lib/subjects/subject-names.ts";
import { useStudySubject } from "~/lib/subjects/use-study-subject.ts";
import { loadTopics, type SyllabusTopic } from "~/lib/syllabus/official-syllabus.ts";
import { teachHref } from "~/lib/syllabus/outline.ts";
import { TaughtTopics } from "./taught-topics.tsx";

const LONGEST_TOPIC = 140;
/** Lists up to this length have no search field. */
const SHORT_LIST = 8;

/** Chooses the topic that the tutor explains. */
export function Learn2Explain() {
  const [query] = useSearchParams();
  const { subjects, subject, setSubject } = useStudySubject(query.get("subject"));
  const [search, setSearch] = useState("");
  const slug = subjectSlugOf(subject);
  const { data, status } = useStoredFirst<SyllabusTopic[]>(slug, async (show) => {
    if (slug) await loadTopics(slug, show);
  });
  const topics = status === "error" ? [] : data;
  const isSearchable = topics !== null && topics.length > SHORT_LIST;

  return (
    <Screen
      title="Explain a topic"
      subtitle="Zorby teaches it, step by step, with a check at the end"
      back={pathTo("learn")}
    >
      {subject === "" ? (
        <StatePanel
          kind="empty"
          title="Choose your subjects first"
          description="Zorby teaches the topics of the subjects you are writing."
          actionLabel="Choose subjects"
          actionHref={pathTo("subject-manager")}
        />
      ) : (
        <>
          {subjects.length > 1 && (
            <Chips label="Subject" items={choicesOf(subjects)} value={subject} onChange={setSubject} />
          )}
          <OwnTopic subject={subject} />
          <Section
            title="From the syllabus"
            description="The topics of your syllabus. Open one to choose a part of it."
            meta={topics && topics.length > 0 && `${topics.length} topics`}
          >
            {!topics && <RowSkeleton rows={4} />}
            {topics?.length === 0 && (
              <StatePanel
                inline
                kind="empty"
                title={`No official ${subject} syllabus here yet`}
                description="A syllabus is added after it is checked against the exam body's own document. You can still type any topic above."
              />
            )}
            {isSearchable && (
              <SearchInput
                label="Find a topic"
                placeholder="Find a topic"
                value={search}
                onChange={setSearch}
                className="mb-3"
              />
            )}
            {topics && topics.length > 0 && (
              <TaughtTopics
                key={subject}
                subject={subject}
                topics={topics}
                search={isSearchable ? search : ""}
              />
            )}
          </Section>
        </>
      )}
    </Screen>
  );
}

function OwnTopic({ subject }: { subject: string }) {
  const [topic, setTopic] = useState("");
  const navigate = useNavigate();
  const teach = (event: FormEvent) => {
    event.preventDefault();
    if (topic.trim()) navigate(teachHref(subject, topic.trim()));
  };
  return (
    <form className="card my-5" onSubmit={teach}>
      <label htmlFor="own-topic" className="lead">
        What should Zorby teach you?
      </label>
      <div className="mt-3 flex gap-3">
        <Input
          id="own-topic"
          maxLength={LONGEST_TOPIC}
          placeholder={`${/^[AEIO]/.test(subject) ? "An" : "A"} ${subject} topic, e.g. the one you find hardest`}
          value={topic}
          onChange={(event) => setTopic(event.target.value)}
        />
        <Action type="submit" disabled={topic.trim() === ""} className="flex-none">
          Teach me
        </Action>
      </div>
    </form>
  );
}
