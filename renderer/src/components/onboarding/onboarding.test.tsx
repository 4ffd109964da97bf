import { setTimeout as wait } from "node:timers/promises";
import { fireEvent, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { leaveStorageFree } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import { finishSetup } from "~/lib/onboarding/finish-setup.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { EducationStageScreen } from "./education-stage-screen.tsx";
import { ExamTrackScreen } from "./exam-track-screen.tsx";
import { ProfileCompleteScreen } from "./profile-complete-screen.tsx";
import { RoleElsewhere } from "./role-elsewhere.tsx";
import { RoleSelectionScreen } from "./role-selection-screen.tsx";
import { OnboardingSetupScreen } from "./setup/setup-screen.tsx";

vi.mock("~/lib/navigation/load-page.ts", { spy: true });

const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
const openExternal = vi.fn(async () => true);

beforeEach(() =>
  vi.stubGlobal("vazuzevu", { openExternal, mutation: { saveStudentProfile: async () => ({}) } }),
);

test("a class that isn't supported yet opens its waitlist and saves nothing", async () => {
  const stage = { id: "SS2", label: "SS2 — next year", line: "", icon: () => null, isActive: false };
  const { address } = renderPage(<EducationStageScreen stages={[stage as never]} />);
  await press(/SS2/);
  expect(address()).toBe("/waitlist?stage=SS2%20%E2%80%94%20next%20year");
  expect(stored.userStats.read()).toEqual({});
});

test("the first page opens Home once it can read that the account is set up", async () => {
  saveSession("token", "refresh", undefined, { id: "ada", phone: "+2348031234567" });
  const examTracks = [{ examType: "WAEC", examDate: "2099-05-01", subjects: [] }];
  const answers: [number, object?][] = [[500], [200, { profile: { examTracks, subjects: ["Physics"] } }]];
  const calls = answerRequests(() => answers.shift() ?? [500]);
  renderPage(<EducationStageScreen />);
  await waitFor(() => expect(calls).toHaveLength(1));
  expect(screen.getByText(/^You are 0803 123 4567\./)).toBeVisible();
  expect(replacePage).not.toHaveBeenCalled();
  window.dispatchEvent(new Event("online"));
  await waitFor(() => expect(replacePage).toHaveBeenCalledExactlyOnceWith("/"));
  expect(stored.userStats.read()).toMatchObject({ exams: ["WAEC"] });
});

test("exams are saved in the chosen order, but only with future dates", async () => {
  const { address } = renderPage(<ExamTrackScreen />, { path: "/exam-track?stage=SS3" });
  const setDate = (exam: string, value: string) =>
    fireEvent.change(screen.getByLabelText(`When is your ${exam} exam?`), { target: { value } });
  const canContinue = () => !screen.getByRole<HTMLButtonElement>("button", { name: "Continue" }).disabled;

  expect(screen.getByText("Add a date for each exam to continue.")).toBeVisible();
  setDate("JAMB", "2020-05-01");
  expect(screen.getByText("Pick a date that hasn't passed yet.")).toBeVisible();
  expect(canContinue()).toBe(false);
  setDate("JAMB", "2099-05-01");
  await press("JAMB");
  expect(screen.getByText("Pick at least one exam to continue.")).toBeVisible();
  await press("WAEC");
  setDate("WAEC", "2099-06-01");
  await press("JAMB");
  expect(screen.getByText(/^Your countdown starts from 2099-05-01\./)).toBeVisible();

  await press("Continue");
  await waitFor(() => expect(address()).toBe("/onboarding/setup?stage=SS3&examTrack=yes"));
  expect(stored.userStats.read()).toMatchObject({ exams: ["WAEC", "JAMB"], educationStage: "SS3" });
});

test("choosing a department clears the chosen subjects and closes those of other departments", async () => {
  stored.userStats.write({ exams: ["JAMB"] });
  renderPage(<OnboardingSetupScreen />);
  await press("Science");
  await press("Continue");
  for (const subject of ["Physics", "Biology", "Chemistry", "Geography"]) await press(subject);
  expect(screen.getByText("4/4 Selected")).toBeVisible();
  expect(screen.getByRole("button", { name: "Geography" })).toHaveAttribute("aria-pressed", "false");
  const elsewhere = () => screen.getByRole("button", { name: /^Add Outside Scope/ });
  await press(/^Add Outside Scope/);
  await press("Back");
  await press("Continue");
  expect(elsewhere()).toHaveAttribute("aria-expanded", "true");
  await press("Back");
  await press("Science");
  await press("Continue");
  expect(screen.getByText("1/4 Selected")).toBeVisible();
  expect(elsewhere()).toHaveAttribute("aria-expanded", "false");
});

test("a setup that the student left during the install doesn't overwrite a later one", async () => {
  const failures = vi.spyOn(console, "error").mockImplementation(() => {});
  let goOn = () => {};
  const asked = new Promise<string[]>((done) => {
    goOn = () => done([]);
  });
  vi.stubGlobal("vazuzevu", {
    query: { listInstalledSubjects: () => asked, getLocalBundle: async () => null },
    mutation: { saveStudentProfile: async () => ({}) },
  });
  stored.userStats.write({ exams: ["JAMB"] });
  const { unmount } = renderPage(<OnboardingSetupScreen />);
  await press("Science");
  await press("Continue");
  for (const subject of ["Physics", "Biology", "Chemistry"]) await press(subject);
  await press("Finish");
  unmount();
  stored.userStats.write({ subjects: ["Literature"] });
  goOn();
  await waitFor(() => expect(failures).toHaveBeenCalledTimes(4));
  await wait(10);
  expect(stored.userStats.read()).toEqual({ subjects: ["Literature"] });
});

test.each([
  ["is offered again", "ada", true],
  ["without a sign-in may have been somebody else's", "", false],
])("a set-up that ended during the downloads %s", async (_behaviour, by, isOffered) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const signInAs = (id: string) => id && saveSession("token", "refresh", undefined, { id });
  signInAs(by);
  const subjects = ["English Language", "Physics"];
  const tracks = [{ examType: "WAEC", examDate: "2099-05-01", subjects: [] }];
  const choice = { stage: "SS3", tracks, department: "science" as const, subjects, dailyGoalHours: 3 };
  await expect(finishSetup(choice, () => {}, AbortSignal.abort())).rejects.toThrow();

  signInAs("ada");
  const { unmount } = renderPage(<ExamTrackScreen />);
  expect(screen.getByRole("button", { name: "WAEC" })).toHaveAttribute("aria-pressed", String(isOffered));
  unmount();
  renderPage(<OnboardingSetupScreen />);
  await press("Science");
  await press("Continue");
  expect(screen.getByRole("button", { name: "Physics" })).toHaveAttribute("aria-pressed", String(isOffered));
});

test("a parent sees the parents' application and a link back for students", async () => {
  const { address, unmount } = renderPage(<RoleSelectionScreen />);
  await press(/^Parent/);
  expect([stored.role.read(), address()]).toEqual(["parent", "/coming-soon-parent"]);
  unmount();
  renderPage(<RoleElsewhere visitor="parent" />);
  await press("Go to parents.vazuzevu.com");
  expect(openExternal).toHaveBeenCalledWith("https://parents.vazuzevu.com");
  expect(screen.getByRole("link", { name: "I am a student" })).toHaveAttribute("href", "/role-selection");
});

test("the profile form reports missing fields one by one and keeps the other stored data", async () => {
  const calls = answerRequests(() => [200]);
  saveSession("token", "refresh", undefined, { id: "ada", phone: "+2348030000001" });
  stored.userStats.write({ exams: ["JAMB"] });
  const { address } = renderPage(<ProfileCompleteScreen />);
  const isAskedFor = async (message: string) => {
    await press("Complete Profile");
    expect(screen.getByRole("alert")).toHaveTextContent(message);
  };
  await userEvent.type(screen.getByLabelText("First Name"), "  ");
  await isAskedFor("Please enter your first name.");
  await userEvent.type(screen.getByLabelText("First Name"), "Ada ");
  await isAskedFor("Please enter your last name.");
  await userEvent.type(screen.getByLabelText("Last Name"), "Obi");
  await isAskedFor("Please select your state.");
  await press("State of Origin");
  await userEvent.type(screen.getByPlaceholderText("Search states…"), "KA");
  expect(screen.getAllByRole("option").map((state) => state.textContent)).toEqual([
    "Kaduna",
    "Kano",
    "Katsina",
  ]);
  await userEvent.click(screen.getByRole("option", { name: "Kano" }));
  await isAskedFor("You must accept the data policy to continue.");
  await userEvent.click(screen.getByRole("checkbox"));
  leaveStorageFree(0);
  await isAskedFor("Your profile cannot be stored on this computer.");
  localStorage.removeItem("filler");
  await press("Complete Profile");

  expect(address()).toBe("/education-stage");
  const profile = { name: "Ada Obi", state: "Kano" };
  expect(stored.user.read()).toEqual({ id: "ada", phone: "+2348030000001", fullName: "Ada Obi", ...profile });
  expect(stored.userStats.read()).toEqual({ exams: ["JAMB"], ...profile });
  const sent = { fullName: "Ada Obi", state: "Kano", ndprConsent: true };
  await waitFor(() => expect(calls.flatMap(({ body }) => body ?? [])).toEqual([sent]));
});
