import type { LessonDoc, SubjectIndexEntry } from "#common/learn/documents.ts";
import type { LearnerEvent, LessonState } from "#common/learn/learner-records.ts";
import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { subjectSlugOf } from "../subjects/subject-names.ts";
import { learnerOf } from "./learner.ts";
import { allEvents, allLessonStates, localLessons, localSubjects } from "./records/store.ts";
import { syncAll } from "./records/sync-all.ts";
import { fetchSubjects, syncSubject } from "./records/sync-documents.ts";
import { reviewQueue } from "./review-queue.ts";
import { renewSession, type SessionItem } from "./session-plan.ts";

export interface LearnHomeData {
  subjects: SubjectIndexEntry[];
  docs: LessonDoc[];
  events: LearnerEvent[];
  states: LessonState[];
  session: SessionItem[];
  /** Most recently used first. */
  inProgress: InProgressLesson[];
  /** The length of the whole review queue. */
  dueCount: number;
}

interface InProgressLesson {
  lessonId: string;
  title: string;
  stepTitle: string;
  step: number;
  steps: number;
}

interface Stored {
  docs: LessonDoc[];
  events: LearnerEvent[];
  states: LessonState[];
}

/** Shows what is on the computer at once, then what the server has to add. Fails when the server can't be reached. */
export async function loadLearnHome(minutes: number, show: (data: LearnHomeData) => void) {
  const known = await localSubjects();
  const stored = known && (await readLearnHome(known.subjects, minutes));
  if (stored) show(stored);

  const { subjects } = await fetchSubjects();
  const taught = subjects.filter(({ lessons }) => lessons > 0);
  await Promise.allSettled(taught.map(({ subject }) => syncSubject(subject)));
  await syncAll();
  show(await readLearnHome(subjects, minutes, stored?.session));
}

/** So that the learn area opens at once: years of answers take longer to read than a click may. */
export const readAhead = () =>
  Promise.all([localSubjects(), localLessons(), allLessonStates(), allEvents().then(learnerOf)]);

async function readLearnHome(subjects: SubjectIndexEntry[], minutes: number, shown: SessionItem[] = []) {
  const [docs, events, states] = await Promise.all([localLessons(), allEvents(), allLessonStates()]);
  return learnHomeData(subjects, { docs: ownFirst(docs), events, states }, shown, minutes, Date.now());
}

/** Nobody is sent to a subject that they don't write while their own have lessons left. */
function ownFirst(docs: LessonDoc[]) {
  const own = getInstalledSubjectNames().map((name) => subjectSlugOf(name));
  const placeOf = ({ subject }: LessonDoc) => (own.includes(subject) ? own.indexOf(subject) : own.length);
  return docs.toSorted((one, other) => placeOf(one) - placeOf(other));
}

function learnHomeData(
  subjects: SubjectIndexEntry[],
  stored: Stored,
  shown: SessionItem[],
  minutes: number,
  now: number,
): LearnHomeData {
  const { docs, events, states } = stored;
  const learner = learnerOf(events);
  const started = new Set(states.map(({ docId }) => docId));
  const finished = new Set(states.filter(({ finishedAt }) => finishedAt).map(({ docId }) => docId));
  const inProgress = lessonsInProgress(docs, states);
  const due = reviewQueue(docs, learner, started, now).length;
  const input = { docs, learner, now, minutes, due, started, finished, inProgress };
  const session = renewSession(shown, input);
  return { subjects, ...stored, session, inProgress, dueCount: due };
}

function lessonsInProgress(docs: LessonDoc[], states: LessonState[]) {
  const lessons = new Map(docs.map((doc) => [doc.id, doc]));
  return states
    .filter(({ finishedAt }) => !finishedAt)
    .sort((one, other) => other.updatedAt - one.updatedAt)
    .flatMap(({ docId, step }): InProgressLesson[] => {
      const doc = lessons.get(docId);
      if (!doc) return [];
      const { title, steps } = doc;
      return [{ lessonId: docId, title, stepTitle: steps[step]?.title ?? "", step, steps: steps.length }];
    });
}
