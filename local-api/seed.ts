import { type Accounts, profileOf } from "./accounts.ts";
import type { Store } from "./store.ts";

/** The test student, whose account exists from the first start, except in trials. See the README. */
export const STUDENT = {
  email: "amara@example.com",
  password: "blue-biro",
  name: "Amara Okafor",
  phone: "+2348030000001",
};

const SUBJECTS = ["English Language", "Biology", "Physics", "Chemistry"];

export function seedStudent(store: Store, accounts: Accounts) {
  if (accounts.byEmail(STUDENT.email)) return;
  const { id } = accounts.create(STUDENT);
  const examDate = new Date(Date.now() + 60 * 86_400_000).toISOString().slice(0, 10);
  profileOf(store, id).put("profile", {
    fullName: STUDENT.name,
    educationStage: "SS3",
    examTracks: [{ examType: "JAMB", examDate, subjects: SUBJECTS }],
    targetExams: ["JAMB"],
    examDate,
    department: "Science",
    subjects: SUBJECTS,
    dailyGoalHours: 2,
  });
}
