import "./reading.css";
import clsx from "clsx";
import { BookOpen, Flag } from "lucide-react";
import type { ReadingDoc } from "#common/learn/documents.ts";
import { Action } from "~/components/action.tsx";
import { BackButton, IconButton } from "~/components/icon-button.tsx";
import { Screen } from "~/components/page-kit.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { readingMinutes } from "~/lib/learn/readings.ts";
import { useWindowTitle } from "~/lib/navigation/use-window-title.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { AskedQuestion } from "../asked-question.tsx";
import { Blocks } from "../blocks.tsx";
import { KeyTerms } from "../key-terms.tsx";
import { useReport } from "../use-report.tsx";

const TRIES = 2;
const KEY_POINTS = { id: "key-points", title: "Key points" };

/** A reading with questions for practice, which aren't graded. */
export function ReadingSheet({ reading }: { reading: ReadingDoc }) {
  const { id, version, title, sections, keyPoints, terms = [], lesson, sources } = reading;
  const report = useReport();
  useWindowTitle(title);

  const ask = (questionId: string) => {
    const question = reading.questions.find((asked) => asked.id === questionId);
    return (
      question && (
        <AskedQuestion
          question={question}
          seed={`${id}:${question.id}`}
          badge="Check yourself"
          tries={TRIES}
          hasHints
        />
      )
    );
  };

  return (
    <Screen className="reading-page" rail={<Contents parts={[...sections, KEY_POINTS]} />}>
      <article className="surface reading-sheet">
        <div className="reading-corners">
          <BackButton href={learnHref.notes()} />
          <IconButton
            icon={Flag}
            label="Report a problem"
            onClick={() => report.open({ type: "reading", id, version, where: "reading" })}
          />
        </div>
        <div className="reading-text">
          <ReadingHeader reading={reading} />
          {sections.map((section) => (
            <section key={section.id} id={section.id}>
              <h2>{section.title}</h2>
              <Blocks blocks={section.blocks} question={ask} />
            </section>
          ))}
          <section id={KEY_POINTS.id}>
            <h2>{KEY_POINTS.title}</h2>
            <Blocks blocks={[{ b: "list", items: keyPoints }]} />
          </section>
          {terms.length > 0 && (
            <section>
              <h2>Key terms</h2>
              <KeyTerms terms={terms} />
            </section>
          )}
          <footer>
            {lesson && (
              <Action kind="secondary" href={learnHref.lesson(lesson)}>
                <BookOpen size={20} />
                Learn it in a lesson
              </Action>
            )}
            <p className="note">Checked against: {sources.join("; ")}</p>
          </footer>
        </div>
      </article>
      {report.sheet}
    </Screen>
  );
}

const ReadingHeader = ({ reading }: { reading: ReadingDoc }) => (
  <header>
    <p className="note">
      {reading.kind === "practical" ? "Practical" : "Notes"} · {readingMinutes(reading)} min
    </p>
    <h1 className={clsx(titleFace(reading.title))}>{reading.title}</h1>
    <p className="question text-muted-foreground">{reading.summary}</p>
  </header>
);

const Contents = ({ parts }: { parts: { id: string; title: string }[] }) => (
  <nav aria-label="On this page" className="reading-contents">
    <p className="label">On this page</p>
    <ol>
      {parts.map(({ id, title }) => (
        <li key={id}>
          <a href={`#${id}`}>{title}</a>
        </li>
      ))}
    </ol>
  </nav>
);
