import clsx from "clsx";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { pathTo } from "~/lib/pages.ts";
import { AnswerSheet, TICK } from "./answer-sheet.tsx";
import { BrandFrame } from "./brand-frame.tsx";

const SLIDES = [
  {
    title: "Offline-First Design",
    line: "Study anywhere, anytime - even without internet connection.",
    picture: `
      ........
      .######.
      .#....#.
      .#.oo.#.
      .#....#.
      .######.
      ########
      ........`,
  },
  {
    title: "Realistic CBT",
    line: "Practice in an environment that mirrors actual exam conditions.",
    picture: `
      ..####..
      .#....#.
      #...o..#
      #...o..#
      #...ooo#
      #......#
      .#....#.
      ..####..`,
  },
  {
    title: "Verified Questions",
    line: "Thousands of past questions with detailed explanations.",
    picture: TICK,
  },
  {
    title: "Ruvad Analytics",
    line: "Track your progress and identify weak topics instantly.",
    picture: `
      .......#
      .......#
      ....#..#
      ....#..#
      .#..#..#
      .#..#..#
      .#..#..#
      oooooooo`,
  },
  {
    title: "Adaptive Learning",
    line: "Get focused study plans based on your performance.",
    picture: `
      ....oooo
      .....ooo
      ....#.oo
      ...#...o
      ###.....
      #.......
      #.......
      #.......`,
  },
] as const;

/** What the application is for, before anybody signs in. It moves only when the student moves it. */
export function CarouselScreen() {
  const [current, setCurrent] = useState(0);
  const { title, line, picture } = SLIDES[current] ?? SLIDES[0];
  return (
    <BrandFrame
      pane={
        <>
          <AnswerSheet picture={picture} />
          <p>Past questions, notes and mock exams for JAMB, WAEC and NECO.</p>
        </>
      }
    >
      <section aria-roledescription="carousel" aria-label="What Vazuzevu does">
        <div aria-live="polite" className="min-h-36">
          <h1 className="title">{title}</h1>
          <p className="mt-2 text-lg">{line}</p>
        </div>
        <div className="mb-8 flex gap-2">
          {SLIDES.map((slide, position) => (
            <button
              key={slide.title}
              type="button"
              aria-label={slide.title}
              aria-current={position === current}
              className={clsx("lozenge", position === current && "chosen")}
              onClick={() => setCurrent(position)}
            >
              {position + 1}
            </button>
          ))}
        </div>
      </section>
      <div className="grid gap-2.5">
        <Action href={pathTo("auth-method")}>Get started</Action>
        <Action kind="quiet" onClick={() => setCurrent((current + 1) % SLIDES.length)}>
          Next
        </Action>
      </div>
    </BrandFrame>
  );
}
