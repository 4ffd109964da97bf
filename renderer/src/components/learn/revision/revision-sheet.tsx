import type { LessonDoc } from "#common/learn/documents.ts";
import { Each } from "~/components/each.tsx";
import type { RevisionView } from "~/lib/learn/revision.ts";
import { Blocks } from "../blocks.tsx";
import { KeyTerms } from "../key-terms.tsx";
import { DisplayFormula, Rich } from "../rich.tsx";

/** One lesson's part of the revision sheet. */
export function RevisionSheet({ lesson, view }: { lesson: LessonDoc; view: RevisionView }) {
  switch (view) {
    case "points":
      return (
        <div className="card">
          <div className="reading">
            <Blocks blocks={[{ b: "list", items: lesson.keyPoints }]} />
          </div>
        </div>
      );
    case "formulas":
      return (
        <ul className="surface rows">
          <Each of={lesson.formulas}>
            {({ label, tex, alt, when }) => (
              <li className="px-5 py-4">
                <h3 className="strong">
                  <Rich md={label} />
                </h3>
                <div className="my-2.5 text-question">
                  <DisplayFormula tex={tex} alt={alt} />
                </div>
                <p className="note">
                  <Rich md={when} />
                </p>
              </li>
            )}
          </Each>
        </ul>
      );
    case "terms":
      return (
        <div className="card">
          <KeyTerms terms={lesson.terms} />
        </div>
      );
  }
}
