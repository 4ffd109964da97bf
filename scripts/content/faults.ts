import { isObjective, type ObjectiveQuestion, type Paper } from "./forms.ts";
import type { WrittenSubject } from "./subject-folder.ts";

/** What doesn't fit together in a subject although each of its files has its form. */
export function faultsIn({ slug, topics, papers, decks, images }: WrittenSubject) {
  const faults: string[] = [];
  const refuse = (isFault: boolean, place: string, fault: string) => {
    if (isFault) faults.push(`${slug}/${place}: ${fault}`);
  };
  const topicIds = new Set<string>();
  const questionIds = new Set<string>();
  const cardIds = new Set<string>();
  const asked = new Set<string>();
  const printed = new Set<string>();

  for (const { id } of topics) refuse(!isFirst(id, topicIds), `subject.yaml ${id}`, "this id is there twice");

  for (const paper of papers) {
    refuse(
      !paper.file.startsWith(`${paper.exam}-${paper.year}`),
      paper.file,
      "exam or year don't fit the file's name",
    );
    const name = `${paper.exam} ${paper.year}, paper ${paper.paper}`;
    refuse(!isFirst(name, printed), paper.file, `another file holds ${name}`);
    for (const fault of passageFaults(paper)) refuse(true, paper.file, fault);
    for (const question of paper.questions) {
      const place = `${paper.file} ${question.id}`;
      refuse(!isFirst(question.id, questionIds), place, "this id is there twice");
      refuse(!topicIds.has(question.topic), place, `unknown topic ${question.topic}`);
      refuse(!!question.image && !images.has(question.image), place, `no image ${question.image}`);
      refuse(!isFirst(wordingOf(question), asked), place, "the same question is there twice");
      if (isObjective(question)) for (const fault of optionFaults(question)) refuse(true, place, fault);
    }
  }

  for (const { id, topic } of decks.flatMap((deck) => deck.cards)) {
    refuse(!isFirst(id, cardIds), `cards.yaml ${id}`, "this id is there twice");
    refuse(!topicIds.has(topic), `cards.yaml ${id}`, `unknown topic ${topic}`);
  }
  return faults;
}

function isFirst(value: string, seen: Set<string>) {
  const { size } = seen;
  return seen.add(value).size > size;
}

const asRead = (text: string) => text.replace(/\s+/g, " ").trim().toLowerCase();

const wordingOf = (question: Paper["questions"][number]) =>
  [question.text, ...(isObjective(question) ? question.options : [])].map(asRead).join("\n");

function optionFaults({ options, answer }: ObjectiveQuestion) {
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
