import { isObjective, type Paper } from "./schemas.ts";
import type { WrittenSubject } from "./subject-folder.ts";

/** Checks a subject across its valid files, such as references between them. */
export function faultsIn(subject: WrittenSubject) {
  const { slug, topics, papers, images, explainers } = subject;
  const lessons = subject.units.flatMap((unit) => unit.lessons);
  const faults: string[] = [];
  const refuse = (isFault: boolean, place: string, fault: string) => {
    if (isFault) faults.push(`${slug}/${place}: ${fault}`);
  };
  const topicIds = new Set<string>();
  for (const { id } of topics) refuse(!isFirst(id, topicIds), `subject.yaml ${id}`, "this id is there twice");

  const lists: Record<string, { file: string; id: string; topic: string }[]> = {
    questions: papers.flatMap(({ file, questions }) => questions.map((question) => ({ file, ...question }))),
    cards: subject.decks.flatMap((deck) => deck.cards).map((card) => ({ file: "cards.yaml", ...card })),
    notes: subject.notes.map((note) => ({ ...note, id: note.title })),
    videos: subject.videos.map((video) => ({ file: "videos.yaml", ...video })),
    lessons: lessons.map((lesson) => ({ file: "lessons.yaml", ...lesson })),
    practicals: subject.practicals.map((practical) => ({ file: "practicals.yaml", ...practical })),
    explainers: explainers.map((explainer) => ({ file: "explainers.yaml", ...explainer })),
  };
  for (const list of Object.values(lists)) {
    const ids = new Set<string>();
    for (const { file, id, topic } of list) {
      refuse(!isFirst(id, ids), `${file} ${id}`, "this id is there twice");
      refuse(!topicIds.has(topic), `${file} ${id}`, `unknown topic ${topic}`);
    }
  }

  for (const [name, bytes] of images) {
    const isSized = !name.endsWith(".svg") || /<svg[^>]* width="/.test(Buffer.from(bytes).toString());
    refuse(!isSized, `images/${name}`, "without a width and a height it may shrink to nothing");
  }

  const printed = new Set<string>();
  const asked = new Set<string>();
  for (const paper of papers) {
    const { file, exam, year } = paper;
    const name = `${exam} ${year}, paper ${paper.paper}`;
    refuse(!file.startsWith(`${exam}-${year}`), file, "exam or year don't fit the file's name");
    refuse(!isFirst(name, printed), file, `another file holds ${name}`);
    const passages = new Set<string>();
    for (const { id } of paper.passages)
      refuse(!isFirst(id, passages), `${file} ${id}`, "this id is there twice");
    for (const fault of passageFaults(paper)) refuse(true, file, fault);
    for (const question of paper.questions) {
      const place = `${file} ${question.id}`;
      refuse(!!question.image && !images.has(question.image), place, `no image ${question.image}`);
      refuse(!isFirst(wordingOf(question), asked), place, "the same question is there twice");
      if (isObjective(question)) for (const fault of optionFaults(question)) refuse(true, place, fault);
    }
  }

  for (const { id, activities } of lessons) {
    const ids = new Set<string>();
    for (const activity of activities) {
      const place = `lessons.yaml ${id} ${activity.id}`;
      refuse(!isFirst(activity.id, ids), place, "this id is there twice");
      if ("options" in activity) for (const fault of optionFaults(activity)) refuse(true, place, fault);
    }
  }
  for (const { id, lesson } of explainers)
    refuse(
      !lessons.some((known) => known.id === lesson),
      `explainers.yaml ${id}`,
      `unknown lesson ${lesson}`,
    );
  return faults;
}

function isFirst(value: string, seen: Set<string>) {
  const { size } = seen;
  return seen.add(value).size > size;
}

const asRead = (text: string) => text.replace(/\s+/g, " ").trim().toLowerCase();

const wordingOf = (question: Paper["questions"][number]) =>
  [question.text, ...(isObjective(question) ? question.options : [])].map(asRead).join("\n");

function optionFaults({ options, answer }: { options: string[]; answer: string }) {
  const faults = [];
  if (new Set(options.map(asRead)).size < options.length) faults.push("two equal options");
  if ("ABCDE".indexOf(answer) >= options.length) faults.push(`answer ${answer} is not among the options`);
  return faults;
}

function passageFaults({ passages, questions }: Paper) {
  const turns = questions
    .map((question) => question.passage)
    .filter((passage, position, all) => passage !== undefined && passage !== all[position - 1]);
  const timesAsked = (id: string) => turns.filter((passage) => passage === id).length;
  return [
    ...turns
      .filter((turn) => !passages.some(({ id }) => id === turn))
      .map((turn) => `unknown passage ${turn}`),
    ...passages.filter(({ id }) => timesAsked(id) === 0).map(({ id }) => `passage ${id} has no question`),
    ...passages
      .filter(({ id }) => timesAsked(id) > 1)
      .map(({ id }) => `the questions of passage ${id} must stand together`),
  ];
}
