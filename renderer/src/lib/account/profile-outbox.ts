import { type ProfileFields, profile } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { currentAccount, isSignedIn } from "../session/session.ts";
import { deliver, drain, type Outbox } from "../storage/outbox.ts";
import { stored } from "../storage/stored.ts";
import { type AccountProfile, readAccountProfile } from "./account-profile.ts";
import { examFields, subjectsAcrossTracks } from "./exam-tracks.ts";

/** Answers of one form that the student's account doesn't have yet. */
export interface ProfileChange {
  /** Changes with the answers: those that change while they are sent must be sent again. */
  id: string;
  form: "name" | "studies";
  /** Empty if nobody was signed in. */
  account: string;
  fields: ProfileFields;
  /** Exams that the student has removed on this computer. The account may still have them. */
  removedExams: string[];
}

const outbox: Outbox<ProfileChange> = {
  stored: stored.profileOutbox,
  identify: ({ id }) => id,
  async send({ account: givenBy, fields, removedExams }) {
    const account = currentAccount();
    const known = await readAccountProfile().catch((cause) => {
      // Without a status: whatever the server says here, it hasn't refused the student's answers.
      throw new Error("The account can't be read now.", { cause });
    });
    if (currentAccount() !== account) throw new Error("Another student has signed in.");
    // Whoever set this computer up before the sign-in may be somebody else.
    if (givenBy !== account && known.examTracks.length > 0) return;
    await call(profile.save, { body: fields.examTracks ? joined(known, fields, removedExams) : fields });
  },
};

/**
 * Sends answers to the student's account. They wait on this computer until they have arrived. Empty answers replace
 * nothing.
 */
export function saveInAccount(
  form: ProfileChange["form"],
  answers: ProfileFields,
  removedExams: string[] = [],
) {
  const account = currentAccount();
  const waiting = outbox.stored.read();
  const before = waiting.find((change) => change.form === form && change.account === account);
  const given = Object.entries(answers).filter(([, value]) => !isEmpty(value));
  const change: ProfileChange = {
    id: crypto.randomUUID(),
    form,
    account,
    fields: { ...before?.fields, ...Object.fromEntries(given) },
    removedExams: [...(before?.removedExams ?? []), ...removedExams],
  };
  const isWaiting = outbox.stored.write([...waiting.filter((other) => other !== before), change]);
  // If the storage is full, send once now.
  void (isWaiting ? sendWaitingProfile() : deliver(outbox, [change]));
}

const isEmpty = (value: unknown) => value === null || value === undefined || String(value) === "";

let lastRun = Promise.resolve();

/** Sends what waits. Each run begins after the one before it, so that an older answer never arrives last. */
export function sendWaitingProfile() {
  lastRun = lastRun.then(async () => {
    if (isSignedIn()) await drain(outbox);
  });
  return lastRun;
}

/** Returns the name and state that the account doesn't have yet. */
export const waitingName = () => outbox.stored.read().find(({ form }) => form === "name")?.fields ?? {};

const SETUP_DONE = { introSeen: true, academicDone: true, completed: true, version: 1 };

/** Adds the account's exams that the student hasn't seen here, such as those from another computer. */
function joined(
  known: AccountProfile,
  { examTracks = [], subjects, ...fields }: ProfileFields,
  removedExams: string[],
): ProfileFields {
  const seen = [...removedExams, ...examTracks.map(({ examType }) => examType)];
  const unseen = known.examTracks.filter(({ examType }) => !seen.includes(examType));
  const { exams: targetExams, ...exams } = examFields([...examTracks, ...unseen]);
  return {
    ...known,
    ...fields,
    ...exams,
    targetExams,
    ...(subjects && { subjects: [...new Set([...subjects, ...subjectsAcrossTracks(unseen)])] }),
    onboarding: SETUP_DONE,
  };
}
