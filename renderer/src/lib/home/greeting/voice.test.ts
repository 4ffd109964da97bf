import { expect, test } from "vitest";
import { result } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";
import { GREETINGS, renderGreeting, type VoiceContext } from "./greetings.ts";
import { OWN_VOICE, QUOTES } from "./quotations.ts";
import { pickVoice } from "./use-voice.ts";
import { chooseVoice, pickLeastRecent, type VoiceMemory, visitSlot } from "./voice.ts";

// 4 March 2026 is a Wednesday.
const at = (hour: number, minute = 0, day = 4) => new Date(2026, 2, day, hour, minute);
const visit = (now: Date, more: Partial<VoiceContext> = {}): VoiceContext => ({
  now,
  name: "Ada",
  streak: 0,
  firstVisit: false,
  ...more,
});

test("the ids in stored visits and saved quotations still belong to the same texts", () => {
  expect(GREETINGS).toHaveLength(88);
  expect(GREETINGS[84]).toMatchObject({ id: "g-84", text: "Today is the day, {name}" });
  const persons = QUOTES.filter(({ by }) => by !== OWN_VOICE);
  expect(persons.every(({ work, url }) => work && url)).toBe(true);
  const themes = QUOTES.slice(persons.length).map(({ theme }) => theme);
  expect([...new Set(themes)].map((theme) => `${theme} ${themes.indexOf(theme)}`).join(", ")).toBe(
    "start 0, steady 6, focus 12, mistakes 18, curiosity 25, method 31, rest 38, courage 43, exam 49, time 56, patience 61",
  );
  expect(persons.map(({ theme }) => theme).join(" ")).toBe(
    "curiosity courage method curiosity start courage courage steady courage start steady courage steady time",
  );
  expect(new Set(QUOTES.map(({ text }) => text)).size).toBe(80);
});

test.each([
  ["Ada", "Hello, Ada"],
  [" Oluwadamilola ", "Hello, Oluwadamilola"],
  ["Oluwafunmilayo-Grace", "Hello"],
  [undefined, "Hello"],
])("%s is greeted with %s", (name, greeting) => {
  expect(renderGreeting({ id: "g-1", cat: "warm", text: "Hello, {name}", bare: "Hello" }, name)).toBe(
    greeting,
  );
});

test.each([
  [at(2, 0, 5), "2026-3-4-late"],
  [at(23), "2026-3-4-late"],
  [at(5), "2026-3-4-morning"],
  [at(12), "2026-3-4-afternoon"],
  [at(17), "2026-3-4-evening"],
])("%s belongs to %s", (now, slot) => {
  expect(visitSlot(now)).toBe(slot);
});

test("a student who has had lessons since the last test isn't told that it has been a while", () => {
  stored.testHistory.write([result("2026-02-01", {})]);
  const categoryOf = (now: Date) => {
    stored.voiceMemory.remove();
    pickVoice(now);
    return stored.voiceMemory.read().cats;
  };
  expect(categoryOf(at(9))).toEqual(["return"]);
  stored.studyDays.write(["2026-03-03"]);
  expect(categoryOf(at(9))).not.toEqual(["return"]);
});

test("the first visit and the day of the exam have their own greetings", () => {
  expect(chooseVoice({}, visit(at(9), { firstVisit: true })).greeting).toBe("Welcome, Ada");
  const examDay = chooseVoice({ gs: ["g-84"], qs: [] }, visit(at(7), { examDays: 0 }));
  expect(examDay.greeting).toBe("Go well today, Ada");
  expect(examDay.quote.theme).toBe("courage");
});

test("the greeting stays for a part of the day, unless the student was away for four hours", () => {
  const first = chooseVoice({}, visit(at(5)));
  const soon = chooseVoice(first.memory, visit(at(8), { name: "Bola" }));
  expect(soon).toMatchObject({ fresh: false, greetingId: first.greetingId, quote: first.quote });
  expect(chooseVoice(soon.memory, visit(at(11, 59))).fresh).toBe(false);
  expect(chooseVoice(first.memory, visit(at(9, 1))).fresh).toBe(true);
  expect(chooseVoice(soon.memory, visit(at(12))).fresh).toBe(true);
});

test("no greeting or quotation returns before the others of its kind were shown", () => {
  let memory: VoiceMemory = {};
  for (let day = 1; day <= 60; day++) {
    const { quote, memory: next } = chooseVoice(memory, visit(at(23, 0, day)));
    expect(quote.theme).not.toBe("start");
    expect(memory.qs ?? []).not.toContain(quote.id);
    memory = next;
  }
  expect(new Set(memory.cats).size).toBeGreaterThan(1);
});

test("the entry shown longest ago comes next", () => {
  const lines = [{ id: "a" }, { id: "b" }, { id: "c" }];
  expect(pickLeastRecent(lines, ["b", "c", "a", "b"], "any").id).toBe("c");
  expect(pickLeastRecent(lines, ["b", "a"], "any").id).toBe("c");
});

test("a student who has signed in is greeted by their first name", () => {
  const now = at(8);
  stored.voiceMemory.write({ ...pickVoice(now).memory, g: "g-1" });
  stored.user.write({ name: "Ngozi Eze" });
  expect(pickVoice(now).greeting).toBe("Hello, Ngozi");
});

test("a greeting that mentions the exam is replaced when the exam's date changes", () => {
  const memory = { slot: "2026-3-4-morning", at: at(8).getTime(), g: "g-86", q: "s-0" };
  expect(chooseVoice(memory, visit(at(9), { examDays: 1 })).greetingId).toBe("g-86");
  expect(chooseVoice(memory, visit(at(9), { examDays: 30 })).greetingId).not.toBe("g-86");
});
