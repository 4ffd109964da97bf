import { beforeEach, expect, test } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import { ICON_NAMES } from "../../icon-names.ts";
import { PracticalsData } from "./practicals-data.ts";

const { getPracticalById, getPracticalsForSubject, PRACTICALS_SUBJECTS } = PracticalsData;

beforeEach(() => localStorage.clear());

const synced = (id: string, subjectSlug: string) => ({
  id,
  subjectSlug,
  title: `Synced ${id}`,
  topic: "",
  examBodies: [],
  durationMins: 30,
  objective: "",
  steps: [],
});
const titlesOf = (subject: string) => getPracticalsForSubject(subject).map(({ title }) => title);

test("a practical from the server takes the place of the shipped one with its id", () => {
  stored.syncedPracticals.write([synced("lens", "physics"), synced("physics-simple-pendulum", "physics")]);
  expect(titlesOf("Physics")).toEqual(["Synced physics-simple-pendulum", "Synced lens"]);
  expect(titlesOf("Chemistry")).toEqual(["Acid-Base Titration"]);
});

test("once the content agrees with the server's, only the server's practicals are offered", () => {
  expect(PRACTICALS_SUBJECTS.has("Physics")).toBe(true);
  stored.catalogReconciledAt.write("2026-12-23T02:00:00.000Z");
  expect(PRACTICALS_SUBJECTS.has("Physics")).toBe(false);
  expect(getPracticalById("physics-simple-pendulum")).toBeUndefined();
  stored.syncedPracticals.write([synced("vowels", "english-language")]);
  expect(PRACTICALS_SUBJECTS.has("English Language")).toBe(true);
});

test("every shipped piece of apparatus has a drawing", () => {
  const steps = ["Physics", "Chemistry", "Biology"].flatMap((subject) =>
    getPracticalsForSubject(subject).flatMap(({ steps }) => steps),
  );
  const icons = steps.flatMap(({ apparatus = [] }) => apparatus.map(({ icon }) => icon));
  expect(icons).toHaveLength(28);
  expect(ICON_NAMES).toEqual(expect.arrayContaining(icons));
});
