import type { BlockOf, ContentBlock } from "#common/learn/blocks.ts";
import { estimateMinutes } from "#common/learn/lesson-minutes.ts";
import type { LessonQuestion } from "#common/learn/questions.ts";
import { blocksText } from "../../../renderer/src/lib/learn/lesson-search.ts";
import { faultsFrom, onlyOnce, type Rule, repeated } from "../rules.ts";
import type { WrittenCard, WrittenCourse, WrittenLesson, WrittenReading } from "./document-schemas.ts";
import { figureFaults } from "./figure-faults.ts";
import { questionFaults } from "./question-faults.ts";

/** What other documents may refer to. */
interface Library {
  lessons: Map<string, WrittenLesson>;
  /** Each skill, and the lesson that teaches it. */
  skills: Map<string, string>;
}

/** Checks lessons, readings and cards across valid files, such as references and order. */
export function courseFaults(courses: WrittenCourse[], subjects: string[]) {
  const lessons = courses.flatMap((course) => course.lessons);
  const library: Library = {
    lessons: new Map(lessons.map((lesson) => [lesson.id, lesson])),
    skills: new Map(lessons.flatMap(({ id, skills }) => skills.map((skill) => [skill.id, id]))),
  };
  return [
    ...repeatedIds(courses),
    ...courses.flatMap((course) => {
      const { slug, units, readings, cards } = course;
      const unitIds = new Set(units.map(({ id }) => id));
      const faultsOf = <Doc extends { id: string; unit?: string; questions: LessonQuestion[] }>(
        place: string,
        docs: Doc[],
        rules: (doc: Doc) => Rule[],
      ) =>
        docs.flatMap((doc) =>
          [
            ...faultsFrom([
              [doc.unit !== undefined && !unitIds.has(doc.unit), `unknown unit ${doc.unit}`],
              ...rules(doc),
            ]),
            ...blocksIn(doc).flatMap((block) => (block.b === "figure" ? figureFaults(block.figure) : [])),
            ...doc.questions.flatMap((question) =>
              questionFaults(question).map((fault) => `${question.id}: ${fault}`),
            ),
          ].map((fault) => `${slug}/${place} ${doc.id}: ${fault}`),
        );
      return [
        ...faultsFrom([...orderRules(course, library), spreadRule(course)]).map(
          (fault) => `${slug}: ${fault}`,
        ),
        ...faultsOf("lessons", course.lessons, (lesson) => [
          [!course.topics.includes(lesson.topic), `unknown topic ${lesson.topic}`],
          ...lessonRules(lesson, library),
        ]),
        ...faultsOf("readings", readings, (reading) => readingRules(reading, library)),
        ...faultsOf("stream.yaml", cards, (card) => cardRules(card, cards, library, subjects)),
      ];
    }),
  ].map((fault) => `learn/${fault}`);
}

/** Finds repeated ids. They must be unique over all subjects, because answers and progress refer to them. */
function repeatedIds(courses: WrittenCourse[]) {
  const ids = courses.flatMap(({ units, lessons, readings, cards }) => [
    ...[...units, ...lessons, ...readings, ...cards].map(({ id }) => id),
    ...[...lessons, ...readings, ...cards].flatMap(({ questions }) => questions.map(({ id }) => id)),
    ...lessons.flatMap((lesson) => [...lesson.skills, ...lesson.cards].map(({ id }) => id)),
  ]);
  return repeated(ids).map((id) => `${id}: this id is there twice`);
}

/** Checks that ids sort in teaching order, because sessions and the card stream sort by them. */
function orderRules({ units, lessons }: WrittenCourse, { skills }: Library): Rule[] {
  const unitIds = units.map(({ id }) => id);
  const taught = lessons.map(({ id }) => id).sort();
  return [
    [
      unitIds.some((id, place) => id < (unitIds[place - 1] ?? "")),
      "the ids of the units don't sort in their order",
    ],
    ...lessons.flatMap((lesson): Rule[] => {
      const before = lessons.find(({ id }) => id === taught[taught.indexOf(lesson.id) - 1]);
      const ground = lesson.skills
        .flatMap(({ requires = [] }) => requires)
        .map((skill) => skills.get(skill) ?? "");
      return [
        [
          before !== undefined && unitIds.indexOf(before.unit) > unitIds.indexOf(lesson.unit),
          `${lesson.id} sorts after ${before?.id}, which belongs to a later unit`,
        ],
        [
          ground.some((id) => taught.includes(id) && id > lesson.id),
          `${lesson.id} sorts before what it builds on`,
        ],
      ];
    }),
  ];
}

/** Checks that right options are spread evenly: options aren't shuffled, and students would notice a pattern. */
function spreadRule({ lessons, readings, cards }: WrittenCourse): Rule {
  const places = [...lessons, ...readings, ...cards]
    .flatMap((doc) => doc.questions)
    .flatMap((question) =>
      question.mode === "choice" ? question.options.findIndex(({ correct }) => correct) : [],
    );
  const counts = [0, 1, 2].map((place) => places.filter((right) => right === place).length);
  const isUneven = Math.max(...counts) > 0.42 * places.length || Math.min(...counts) < 0.12 * places.length;
  return [
    places.length >= 12 && isUneven,
    `the right options stand first, second and third ${counts.join(", ")} times`,
  ];
}

const ASKING_STEPS = ["warmup", "predict", "yourturn", "mistake"];
/** With fewer questions, a missed one could only be repeated by itself. */
const QUESTIONS_IN_A_GROUP = 3;

function lessonRules(lesson: WrittenLesson, { skills: known }: Library): Rule[] {
  const { steps, questions, skills, cards, minutes } = lesson;
  const own = new Set(skills.map(({ id }) => id));
  const asked = steps.flatMap(({ blocks }) => questionsAmong(blocks));
  const groups = steps.flatMap((step) => step.groups ?? []);
  const checked = questions.filter(({ group = "" }) => groups.includes(group));
  const teaching = steps.filter(({ kind }) => kind !== "check" && kind !== "wrapup").map(({ id }) => id);
  return [
    ...questionRules(lesson, asked, checked),
    ...onlyOnce(steps.map(({ id }) => id)),
    ...onlyOnce(groups),
    [
      steps[0]?.kind !== "why" || steps.at(-1)?.kind !== "wrapup",
      "a lesson begins with why and ends with wrapup",
    ],
    [
      minutes !== estimateMinutes(lesson),
      `by its length it takes ${estimateMinutes(lesson)} minutes, not ${minutes}`,
    ],
    ...steps.flatMap(({ id, kind, blocks, groups, refresher, recall }): Rule[] => [
      [(kind === "check") !== (groups !== undefined), `${id}: a check step, and no other, has groups`],
      [refresher !== undefined && kind !== "warmup", `${id}: only a warm-up has a refresher`],
      [recall !== undefined && kind !== "wrapup", `${id}: only a wrap-up has a recall`],
      [
        ASKING_STEPS.includes(kind) && questionsAmong(blocks).length === 0,
        `${id}: a ${kind} step asks a question`,
      ],
    ]),
    ...groups.map((group): Rule => {
      const { length } = checked.filter((question) => question.group === group);
      return [
        length < QUESTIONS_IN_A_GROUP,
        `the group ${group} has ${length} questions, not ${QUESTIONS_IN_A_GROUP}`,
      ];
    }),
    ...checked.flatMap(({ id, teaches = "" }): Rule[] => [
      [asked.includes(id), `${id} is asked in a step and checked as well`],
      [!teaching.includes(teaches), `${id}: a check question names the step that teaches it`],
    ]),
    ...[...questions, ...cards].map(
      ({ id, skill }): Rule => [!own.has(skill), `${id}: ${skill} is no skill of this lesson`],
    ),
    ...skills.flatMap(({ id, requires = [] }): Rule[] => [
      [!checked.some(({ skill }) => skill === id), `no check measures the skill ${id}`],
      [!requires.every((skill) => known.has(skill)), `${id} builds on a skill that no lesson teaches`],
    ]),
  ];
}

const WORDS_A_MINUTE = 130;

function readingRules(reading: WrittenReading, { lessons, skills }: Library): Rule[] {
  const { sections, questions, lesson } = reading;
  const words = sections.flatMap(({ blocks }) => blocksText(blocks).split(/\s+/).filter(Boolean)).length;
  const minutes = Math.max(1, Math.round(words / WORDS_A_MINUTE));
  return [
    ...questionRules(
      reading,
      sections.flatMap(({ blocks }) => questionsAmong(blocks)),
    ),
    ...onlyOnce(sections.map(({ id }) => id)),
    [reading.minutes !== minutes, `by its length it takes ${minutes} minutes, not ${reading.minutes}`],
    [lesson !== undefined && !lessons.has(lesson), `unknown lesson ${lesson}`],
    ...questions.map(({ id, skill }): Rule => [!skills.has(skill), `${id}: no lesson teaches ${skill}`]),
  ];
}

const ASKING_CARDS = ["recall", "synthesis", "exam", "predict", "mistake"];

function cardRules(card: WrittenCard, cards: WrittenCard[], library: Library, subjects: string[]): Rule[] {
  const { archetype, questions, explore } = card;
  const leadsTo = {
    lesson(target: string) {
      const [id = "", step] = target.split("#");
      const lesson = library.lessons.get(id);
      return lesson !== undefined && (!step || lesson.steps.some(({ id }) => id === step));
    },
    practice: (target: string) => subjects.includes(target),
    prerequisite: (target: string) => cards.some(({ id, concept }) => concept === target && id !== card.id),
    concept: (target: string) => leadsTo.prerequisite(target),
  };
  return [
    [questionsIn(card).length > 0, "a card shows its question by itself"],
    [
      ASKING_CARDS.includes(archetype) && questions.length === 0,
      `a card of kind ${archetype} asks a question`,
    ],
    ...[...card.skills, ...questions.map(({ skill }) => skill)].map(
      (skill): Rule => [!library.skills.has(skill), `no lesson teaches ${skill}`],
    ),
    ...explore.map(({ kind, target }): Rule => [!leadsTo[kind](target), `${kind} ${target} leads nowhere`]),
  ];
}

/** Each question must be used exactly once, and not inside other blocks or explanations, which don't render questions. */
function questionRules(
  doc: WrittenLesson | WrittenReading,
  asked: string[],
  checked: LessonQuestion[] = [],
): Rule[] {
  const known = doc.questions.map(({ id }) => id);
  const used = new Set([...asked, ...checked.map(({ id }) => id)]);
  return [
    [
      questionsIn(doc).length > asked.length,
      "a question stands inside a block or an explanation, where none is drawn",
    ],
    ...repeated(asked).map((id): Rule => [true, `${id} is asked twice`]),
    ...asked.map((id): Rule => [!known.includes(id), `unknown question ${id}`]),
    ...known.map((id): Rule => [!used.has(id), `${id} is never asked`]),
  ];
}

const questionsAmong = (blocks: ContentBlock[]) => blocks.filter(isQuestion).map(({ q }) => q);
const questionsIn = (content: unknown) => questionsAmong(blocksIn(content));
const isQuestion = (block: ContentBlock): block is BlockOf<"question"> => block.b === "question";

/** Returns all blocks, including nested ones. */
function blocksIn(content: unknown): ContentBlock[] {
  if (typeof content !== "object" || content === null) return [];
  const inside = Object.values(content).flatMap(blocksIn);
  return "b" in content ? [content as ContentBlock, ...inside] : inside;
}
