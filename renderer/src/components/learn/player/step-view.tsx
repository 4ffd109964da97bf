import clsx from "clsx";
import { memo, useEffect, useId, useRef, useState } from "react";
import type { BlockOf, ContentBlock } from "#common/learn/blocks.ts";
import type { LessonStep } from "#common/learn/documents.ts";
import { Segmented } from "~/components/choices.tsx";
import { stepQuestions } from "~/lib/learn/player/lesson-questions.ts";
import type { LessonRun } from "~/lib/learn/player/use-lesson-run.ts";
import { Blocks } from "../blocks.tsx";
import { FigureView } from "../figure/figure-view.tsx";
import { Items } from "../items.tsx";
import { CheckStep } from "./check-step.tsx";
import { RecallPanel } from "./recall-panel.tsx";
import { kindLabel } from "./step-kinds.ts";
import { StepQuestion } from "./step-question.tsx";

interface StepViewProps {
  run: LessonRun;
  step: LessonStep;
  /** False for the next step, which is rendered in advance but invisible and inert. */
  isShown: boolean;
  onStep: (index: number) => void;
}

const EXPLANATIONS = [
  { id: "first", label: "Explanation" },
  { id: "other", label: "Explain another way" },
];

/**
 * One step: text, with a board beside it if there is a figure. A hidden step isn't rendered again when the answers
 * change.
 */
export const StepView = memo(DrawnStep, (before, now) => !before.isShown && !now.isShown);

function DrawnStep({ run, step, isShown, onStep }: StepViewProps) {
  const [explanation, setExplanation] = useState("first");
  const area = useRef<HTMLElement>(null);
  const heading = useId();
  const kind = kindLabel(step);
  const blocks = explanation === "other" && step.alt ? step.alt : step.blocks;
  const board = ownFigure(blocks);

  // Focuses the step, so that the arrow keys scroll it and screen readers start reading.
  useEffect(() => {
    if (isShown) area.current?.focus({ preventScroll: true });
  }, [isShown]);

  return (
    <section
      ref={area}
      tabIndex={-1}
      aria-labelledby={heading}
      className={clsx("step", board && "with-board")}
      style={{ visibility: isShown ? undefined : "hidden" }}
    >
      <div className="step-words">
        {kind && <p className="label mb-1 text-muted-foreground">{kind}</p>}
        <h1 id={heading} className="title mb-4">
          {step.title}
        </h1>
        {step.alt && (
          <div className="mb-4">
            <Segmented
              label="Explanation"
              items={EXPLANATIONS}
              value={explanation}
              onChange={setExplanation}
            />
          </div>
        )}
        <Blocks
          key={explanation}
          blocks={board ? blocks.filter((block) => block !== board) : blocks}
          question={(id) => <StepQuestion run={run} id={id} onStep={onStep} />}
        />
        <Refresher run={run} step={step} />
        {step.kind === "check" && <CheckStep run={run} step={step} onStep={onStep} />}
        {step.kind === "wrapup" && <WrapUp run={run} step={step} />}
      </div>
      {board && (
        <FigureView key={explanation} figure={board.figure} alt={board.alt} caption={board.caption} />
      )}
    </section>
  );
}

/** Returns the figure of the whole step, which is shown on the board. */
function ownFigure(blocks: ContentBlock[]) {
  const figures = blocks.filter((block): block is BlockOf<"figure"> => block.b === "figure");
  return figures.length === 1 ? figures[0] : undefined;
}

/** Appears if a warm-up shows that the student has forgotten something. */
function Refresher({ run: { doc, state }, step }: Pick<StepViewProps, "run" | "step">) {
  const isMissed = stepQuestions(doc, state, step).some(({ id }) => state.q[id]?.correct === false);
  if (step.kind !== "warmup" || !step.refresher || !isMissed) return null;
  return (
    <section aria-label="Two-minute refresher" className="mt-6 border-t pt-5">
      <h2 className="lead mb-2">Two-minute refresher</h2>
      <Blocks blocks={step.refresher} />
    </section>
  );
}

const WrapUp = ({ run, step: { recall } }: Pick<StepViewProps, "run" | "step">) => (
  <>
    {recall && (
      <div className="mt-4">
        <RecallPanel recall={recall} rating={run.state.recall} onRate={run.rateRecall} />
      </div>
    )}
    <section aria-label="Key points" className="mt-8 border-t pt-5">
      <h2 className="lead mb-2">Key points</h2>
      <Items items={run.doc.keyPoints} />
    </section>
  </>
);
