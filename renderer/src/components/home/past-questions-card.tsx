import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { SubjectDot } from "~/components/subject-dot.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

export const PastQuestionsCard = ({ subjects }: { subjects: string[] }) => (
  <section className="home-past-questions card">
    <header className="flex flex-wrap items-center gap-3">
      <div className="min-w-0 flex-[1_1_16rem] min-[1900px]:basis-full">
        <h2 className="lead">Past questions</h2>
        <p className="note">JAMB, WAEC and NECO papers, with answers.</p>
      </div>
      <Action kind="secondary" href={pathTo("mock")} className="min-h-11 px-4">
        Full mock
      </Action>
      <Action href={pathTo("papers")} className="min-h-11 px-4">
        Sit a past paper
      </Action>
    </header>
    {subjects.length > 0 && (
      <ul aria-label="Browse past questions by subject" className="chips mt-3.5">
        {subjects.map((subject) => (
          <li key={subject}>
            <Link to={pathTo("past-papers", { subject })} className="chip">
              <SubjectDot subject={subject} />
              {subject}
            </Link>
          </li>
        ))}
      </ul>
    )}
  </section>
);
