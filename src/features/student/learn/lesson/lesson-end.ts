import type { MasteryState } from "#common/mastery.ts";
import { percentOf } from "#common/percent-of.ts";
import { slugInWords } from "#common/slugs.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { MasteryEngine } from "../../../../core/learn/masteryEngine.ts";
import { SkillCrosswalk } from "../../../../core/learn/skill-crosswalk.ts";
import type { Lesson } from "./read-lesson.ts";
import { readMastery } from "./student-log.ts";

export function completionCard(lesson: Lesson, correct: number, graded: number) {
  const { subject, title } = lesson;
  const score = `${percentOf(correct, graded)}% · ${correct} / ${graded} correct`;
  const skills = el("section");
  void renderMasterySummary(lesson, skills);
  return el(
    "div",
    { className: "end" },
    el(
      "div",
      {},
      icon("award", "hero"),
      el("h2", { className: "headline" }, "Lesson complete"),
      el("p", { className: "quiet" }, title),
      graded > 0 && el("p", { className: "title score" }, el("span", { className: "marked" }, score)),
    ),
    skills,
    el(
      "p",
      { className: "line" },
      el("a", { className: "action primary", href: addressOf("modules", { subject }) }, "Back to lessons"),
      el(
        "a",
        { className: "action", href: addressOf("aiTutor", { subject }) },
        icon("sparkles"),
        "Ask AI Tutor",
      ),
    ),
  );
}

async function renderMasterySummary({ items }: Lesson, area: HTMLElement) {
  const skills = [...new Set(items.flatMap(({ skillIds = [] }) => skillIds))];
  const mastery = skills.length > 0 && (await readMastery());
  if (!mastery) return area.remove();
  const rows = skills.map((skill) => {
    const percent = percentKnown(mastery.get(SkillCrosswalk.map(skill)), Date.now());
    return el(
      "li",
      { className: percent >= 70 ? "right" : percent >= 40 ? "warm" : "wrong" },
      el(
        "p",
        { className: "line" },
        el("span", { className: "grow" }, prettySkill(skill)),
        el("b", { className: "strong" }, `${percent}%`),
      ),
      el("span", { className: "progress" }, el("i", { style: { width: `${percent}%` } })),
    );
  });
  fill(area, el("h3", { className: "lead" }, "Skill mastery"), el("ul", { className: "rows" }, rows));
}

const percentKnown = (state: MasteryState | undefined, now: number) =>
  state ? Math.round(100 * MasteryEngine.predictedRecall(state, now)) : 0;

/** Returns "Monohybrid Cross" for "bio.genetics.monohybrid-cross". */
const prettySkill = (id: string) => slugInWords(id.slice(id.lastIndexOf(".") + 1) || id);
