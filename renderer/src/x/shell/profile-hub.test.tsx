import { act, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useLocation } from "react-router";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { ExamTrackScreen } from "~/components/onboarding/exam-track-screen.tsx";
import { OnboardingSetupScreen } from "~/components/onboarding/setup/setup-screen.tsx";
import { events } from "~/lib/events.ts";
import { goToSignIn } from "~/lib/session/leave.ts";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { syncStore } from "~/lib/sync-store.ts";
import { KeyboardShortcuts } from "./keyboard-shortcuts.tsx";
import { ProfileHubHost } from "./profile-hub.tsx";

vi.mock("~/lib/session/leave.ts", { spy: true });

test("a URL can open the profile sheet, and the parameter is then removed", () => {
  const { address } = renderPage(<ProfileHubHost />, { path: "/plan?hub=1&day=2" });
  expect(screen.getByRole("dialog", { name: "Your profile" })).toBeVisible();
  expect(address()).toBe("/plan");
});

test("a new student's profile sheet lists open steps and links to them", async () => {
  const { address } = renderPage(<ProfileHubHost />);
  act(events.openHub.send);
  for (const name of [
    /^Set your exam date/,
    /^This week: Nothing here yet/,
    /^Exam readiness, No subjects/,
  ]) {
    expect(screen.getByRole("button", { name })).toBeVisible();
  }
  expect(screen.queryByRole("button", { name: "My school" })).toBeNull();
  await userEvent.click(screen.getByRole("button", { name: "My subjects" }));
  expect(screen.queryByRole("dialog")).toBeNull();
  expect(address()).toBe("/subject-manager");
});

test("the profile sheet closes when a keyboard shortcut opens another page or the same one", async () => {
  const { address } = renderPage(
    <>
      <ProfileHubHost />
      <KeyboardShortcuts />
    </>,
  );
  for (const page of ["/tests", "/tests"]) {
    act(events.openHub.send);
    await userEvent.keyboard("gt");
    expect(screen.queryByRole("dialog")).toBeNull();
    expect(address()).toBe(page);
  }
});

test("a shortcut that closes the profile sheet also drops the question whether to sign out", async () => {
  renderPage(
    <>
      <ProfileHubHost />
      <KeyboardShortcuts />
    </>,
  );
  act(events.openHub.send);
  await userEvent.click(screen.getByRole("button", { name: "Sign out" }));
  await userEvent.keyboard("gh");
  expect(screen.queryByRole("dialog")).toBeNull();
  act(events.openHub.send);
  expect(screen.getByRole("dialog", { name: "Your profile" })).toBeVisible();
  expect(screen.queryByText("Sign out?")).toBeNull();
});

const Pages = () => {
  const { pathname } = useLocation();
  if (pathname === "/exam-track") return <ExamTrackScreen />;
  return pathname === "/onboarding/setup" ? <OnboardingSetupScreen /> : <ProfileHubHost />;
};

test("a student who changes their exams or subjects begins with those they have", async () => {
  saveSession("token", "refresh", undefined, { id: "ada" });
  const calls = answerRequests(() => [200]);
  const subjects = ["English Language", "Physics", "Hausa", "Arabic", "Economics"];
  vi.stubGlobal("vazuzevu", {
    query: {
      listInstalledSubjects: async () => subjects.map((name) => name.toLowerCase().replace(" ", "-")),
    },
    mutation: { saveStudentProfile: async () => ({}) },
  });
  // More subjects than these exams allow, some of other departments, and an exam that was added on Home.
  const exam = (examType: string, examDate: string) => ({ examType, examDate, subjects });
  const profile = {
    educationStage: "SS3",
    // The second one has begun.
    examTracks: [exam("JAMB", "2099-05-01"), exam("BECE", "2020-06-01")],
    examDate: "2099-05-01",
    department: "science",
    subjects,
    // Set on Home, which also offers half an hour.
    dailyGoalHours: 0.5,
  };
  const exams = ["JAMB", "BECE"];
  const stats = { ...profile, studyGoalHours: 0.5, exams, onboardingVersion: 2, isNewUser: false };
  stored.userStats.write({ ...stats, dailyGoalHours: 7 });
  renderPage(<Pages />);
  act(events.openHub.send);
  const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole("button", { name }));

  // Both pages have the buttons "Back" and "Continue".
  const reach = (title: RegExp) => screen.findByRole("heading", { name: title });

  await press(/Change exam or date$/);
  await reach(/Which exams/);
  await press("Continue");
  await reach(/Department/);
  await press("Back");
  await reach(/Which exams/);
  await press("Continue");
  await press("Arts");
  await press("Science");
  await press("Continue");
  expect(screen.getByRole("slider", { name: "Daily study goal" })).toHaveValue("0.5");
  await press("Finish");
  expect(await screen.findByText("All subjects installed!")).toBeVisible();

  expect(stored.userStats.read()).toEqual(stats);
  const sent = () => calls.findLast(({ method }) => method === "PUT")?.body;
  await waitFor(() => expect(sent()).toMatchObject(profile));
  expect(calls.filter(({ path }) => path.startsWith("/content"))).toEqual([]);
});

test("a student with a school has a link to it, also offline", async () => {
  answerRequests(() => [200, { member: true }]);
  renderPage(<ProfileHubHost />);
  act(events.openHub.send);
  expect(await screen.findByRole("button", { name: "My school" })).toBeVisible();
  expect(stored.schoolFeed.read()).toMatchObject({ member: true });
});

test("signing out asks first, ends the session here and tells the server", async () => {
  const calls = answerRequests(() => [200]);
  stored.token.write("token");
  renderPage(<ProfileHubHost />);
  act(events.openHub.send);
  const signOut = () => userEvent.click(screen.getByRole("button", { name: "Sign out" }));
  await signOut();
  await userEvent.click(screen.getByRole("button", { name: "Cancel" }));
  expect(stored.token.read()).toBe("token");
  await signOut();
  await signOut();
  expect(stored.token.read()).toBe("");
  await waitFor(() => expect(goToSignIn).toHaveBeenCalled());
  const logout = calls.find(({ path }) => path === "/auth/logout");
  expect(logout?.headers.get("authorization")).toBe("Bearer token");
});

test("offline, a student learns before signing out that they could not come back", async () => {
  syncStore.setState({ online: false });
  renderPage(<ProfileHubHost />);
  act(events.openHub.send);
  await userEvent.click(screen.getByRole("button", { name: "Sign out" }));
  expect(screen.getByRole("dialog", { name: "Sign out?" })).toHaveTextContent(
    "you need a connection to sign in again",
  );
});
