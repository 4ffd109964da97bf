import { localDayIso } from "#common/calendar-days.ts";
import { surfaceFlag } from "../flags.ts";
import { singleFlight } from "../single-flight.ts";
import { stored } from "../storage/stored.ts";
import { syncSyllabuses } from "../syllabus/official-syllabus.ts";
import { ownSubjects } from "./own-subjects.ts";
import { fetchSubjects, hasReadings, syncCards, syncSubject } from "./records/sync-documents.ts";

/**
 * Downloads all that the learn area shows of the student's subjects, so that it works without a connection. Looks for
 * changes once a day. Rejects if something didn't arrive.
 */
export const syncOwnDocuments = singleFlight(async () => {
  const today = localDayIso();
  const due = ownSubjects().filter((subject) => stored.learnSyncedOn.read()[subject] !== today);
  if (due.length === 0 || !surfaceFlag("learn_v2_enabled")) return;
  const { subjects } = await fetchSubjects();

  async function download(subject: string) {
    const offered = subjects.find((entry) => entry.subject === subject);
    if (offered && (offered.lessons > 0 || hasReadings(offered))) await syncSubject(subject);
    if (offered && offered.cards > 0) await syncCards(subject);
  }
  await Promise.all([...due.map(download), syncSyllabuses(due)]);
  const synced = Object.fromEntries(due.map((subject) => [subject, today]));
  stored.learnSyncedOn.write({ ...stored.learnSyncedOn.read(), ...synced });
});
