import { Flame, GraduationCap, Layers, Timer } from "lucide-react";
import { Avatar, AvatarFallback } from "~/components/avatar.tsx";
import { Figure } from "~/components/figure.tsx";
import { NoSubjects } from "~/components/no-subjects.tsx";
import { Group, PageRow, Pill, Row, RowSkeleton, Section, StatePanel } from "~/components/page-kit.tsx";
import { ErrorState, LoadingState } from "~/components/page-layout.tsx";
import { Progress } from "~/components/progress.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

export const Waiting = () => (
  <Section title="Waiting">
    <RowSkeleton rows={2} />
    <LoadingState />
    <Progress value={62} label="Download" />
    <p className="note mt-2">Downloading Physics, 62%</p>
    <Progress value={38} label="Chemistry" tone="warm" className="mt-3" />
  </Section>
);

export const Missing = () => (
  <>
    <StatePanel
      inline
      kind="empty"
      title="Nothing to fix"
      description="Questions you get wrong are kept here until you get them right."
      actionLabel="Go to Tests"
      actionHref={pathTo("tests")}
    />
    <ErrorState offline onRetry={() => {}} />
    <ErrorState onRetry={() => {}} />
    <NoSubjects />
  </>
);

export const Lists = () => (
  <Section title="Rows" meta="3 of 4 remaining today">
    <Group label="Subjects">
      <Row
        icon={Layers}
        title="Review Physics flashcards"
        subtitle="18 cards due · ~9 min"
        href={pathTo("flashcards")}
      />
      <Row icon={Timer} title="Focus timer" subtitle="25 min studied today" onClick={() => {}} current />
      <Row accent="#e11d48" title="Chemistry" trailing={<Pill tone="warm">Needs work</Pill>} />
      <Row quiet title="Done for today" />
    </Group>
    <div className="mt-4">
      <PageRow
        first
        icon={GraduationCap}
        title="Lessons"
        what="Guided lessons that check you understand"
        href={pathTo("lessons")}
      />
      <PageRow
        icon={Layers}
        title="Flashcards"
        what="Every lesson's cards, to test yourself"
        href={pathTo("flashcards")}
      />
    </div>
  </Section>
);

export const Cards = () => (
  <Section title="Cards">
    <dl className="card grid grid-cols-2">
      <Figure name="Average score">52%</Figure>
      <Figure name="day streak">
        <Flame size={24} className="fill-lamp text-warning-border" />5
      </Figure>
    </dl>
    <p className="card blue mt-3">The next step.</p>
    <p className="card warm mt-3">What needs work.</p>
    <div className="card mt-3">
      <p className="notice">A passage to read first.</p>
      <p className="notice warm mt-3">What needs work, inside a card.</p>
    </div>
  </Section>
);

export const TextRoles = () => (
  <Section title="Text">
    <p className="title">Title: Good Evening, Chidinma</p>
    <p className="lead">Lead: Your subjects</p>
    <p>Body: a focused set there moves your score fastest.</p>
    <p className="strong">Strong: Start test</p>
    <p className="label">Label: Phone number</p>
    <p className="note">Note: 38% exam ready</p>
    <p className="question">Question: Ọmọ́ náà ń jẹ ẹ̀wà. ɓauna, ƙasa, ₦4,800, 10⁻⁴, √2 ≤ 3 → ∴</p>
    <p className="reading">Reading: a student ties a small brass bob to a light thread.</p>
    <p className="figure">116</p>
    <div className="mt-3 flex items-center gap-2">
      <Avatar size="sm">
        <AvatarFallback>C</AvatarFallback>
      </Avatar>
      <Avatar>
        <AvatarFallback>C</AvatarFallback>
      </Avatar>
      <Avatar size="lg">
        <AvatarFallback>C</AvatarFallback>
      </Avatar>
    </div>
  </Section>
);
