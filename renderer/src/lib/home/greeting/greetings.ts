import { DAY_KEYS, type DayKey } from "#common/calendar-days.ts";
import type { Theme } from "./quotations.ts";

/** Facts about the visit that greetings depend on. */
export interface VoiceContext {
  now: Date;
  /** The student's first name. */
  name?: string;
  streak: number;
  /** Whole days since the last test; undefined if there is none. */
  daysAway?: number;
  /** Days until the exam; undefined if no exam is ahead. */
  examDays?: number;
  firstVisit: boolean;
}

export interface Greeting {
  id: string;
  cat: "warm" | "playful" | "study" | "chat" | "nudge" | "return" | "hour" | "occasion";
  text: string;
  /** Text without the name, used if the name is unknown or too long. */
  bare?: string;
  /** Theme of the greeting. The quotation beside it gets a different one. */
  theme?: Theme;
  when?: Condition;
}

type Condition = (context: VoiceContext) => boolean;

const MAX_NAME_LENGTH = 14;

export function renderGreeting({ text, bare }: Greeting, name = "") {
  const called = name.trim();
  if (!text.includes("{name}")) return text;
  if (called && called.length <= MAX_NAME_LENGTH) return text.replace("{name}", () => called);
  return bare ?? text.replace(/,? ?\{name\},? ?/, "");
}

/** True from one hour up to another, which may be after midnight. */
const hour =
  (from: number, to: number): Condition =>
  ({ now }) => {
    const current = now.getHours();
    return from <= to ? current >= from && current < to : current >= from || current < to;
  };
const on =
  (...days: DayKey[]): Condition =>
  ({ now }) =>
    days.includes(DAY_KEYS[now.getDay()] as DayKey);
const all =
  (...conditions: Condition[]): Condition =>
  (context) =>
    conditions.every((holds) => holds(context));
const away =
  (days: number): Condition =>
  ({ daysAway = 0 }) =>
    daysAway >= days;
const streakOf =
  (days: number): Condition =>
  ({ streak }) =>
    streak >= days;
const examIn =
  (from: number, to = from): Condition =>
  ({ examDays }) =>
    examDays !== undefined && examDays >= from && examDays <= to;

const TABLE: Omit<Greeting, "id">[] = [
  { cat: "warm", text: "Good to see you, {name}", bare: "Good to see you" },
  { cat: "warm", text: "Hello, {name}", bare: "Hello" },
  { cat: "warm", text: "Hi {name}", bare: "Hi there" },
  { cat: "warm", text: "Hey, {name}", bare: "Hey there" },
  { cat: "warm", text: "There you are, {name}", bare: "There you are" },
  { cat: "warm", text: "Welcome in, {name}", bare: "Welcome in" },
  { cat: "warm", text: "Nice to have you here" },
  { cat: "warm", text: "You made it, {name}", bare: "You made it" },
  { cat: "warm", text: "Come in, {name}", bare: "Come in" },
  { cat: "warm", text: "Always good to see you" },
  { cat: "warm", text: "{name}, hello", bare: "Hello, you" },
  { cat: "warm", text: "Glad you stopped by" },
  { cat: "playful", text: "Look who it is" },
  { cat: "playful", text: "Ah, {name}", bare: "Ah, you" },
  { cat: "playful", text: "We kept your seat" },
  { cat: "playful", text: "Your desk is ready, {name}", bare: "Your desk is ready" },
  { cat: "playful", text: "Pencils out, {name}", bare: "Pencils out" },
  { cat: "playful", text: "Zorby was asking about you" },
  { cat: "playful", text: "Right on cue, {name}", bare: "Right on cue" },
  { cat: "playful", text: "The questions were getting bored" },
  { cat: "playful", text: "Is that {name}?", bare: "Is that you?" },
  { cat: "playful", text: "Biro or pencil today?" },
  { cat: "playful", text: "Settle in, {name}", bare: "Settle in" },
  { cat: "playful", text: "Nobody told the syllabus you were coming" },
  { cat: "playful", text: "Front row seat, {name}?", bare: "Front row seat?" },
  { cat: "playful", text: "Class is whenever you say" },
  { cat: "study", text: "What are we starting with?", theme: "start" },
  { cat: "study", text: "Which subject first, {name}?", bare: "Which subject first?", theme: "start" },
  { cat: "study", text: "Where shall we pick up?", theme: "start" },
  { cat: "study", text: "Pick a topic, {name}", bare: "Pick a topic", theme: "start" },
  { cat: "study", text: "What is on the list today?", theme: "time" },
  { cat: "study", text: "Shall we open a paper?", theme: "exam" },
  { cat: "study", text: "What needs your attention?", theme: "focus" },
  { cat: "study", text: "Anything giving you trouble?", theme: "mistakes" },
  { cat: "study", text: "Which one is bothering you?", theme: "mistakes" },
  { cat: "study", text: "What are you curious about?", theme: "curiosity" },
  { cat: "study", text: "Let us look at something new", theme: "curiosity" },
  { cat: "study", text: "Books open, {name}?", bare: "Books open?", theme: "start" },
  { cat: "study", text: "Ready when you are, {name}", bare: "Ready when you are", theme: "start" },
  { cat: "chat", text: "How are things, {name}?", bare: "How are things?" },
  { cat: "chat", text: "How is your day going?" },
  {
    cat: "chat",
    text: "How was school, {name}?",
    bare: "How was school?",
    when: all(on("mon", "tue", "wed", "thu", "fri"), hour(14, 19)),
  },
  { cat: "chat", text: "How are you doing, {name}?", bare: "How are you doing?" },
  { cat: "chat", text: "All good, {name}?", bare: "All good?" },
  { cat: "chat", text: "What is new, {name}?", bare: "What is new?" },
  { cat: "chat", text: "How is the reading going?" },
  { cat: "chat", text: "Have you eaten?", theme: "rest" },
  { cat: "chat", text: "Got a few minutes, {name}?", bare: "Got a few minutes?", theme: "time" },
  { cat: "chat", text: "Long day, {name}?", bare: "Long day?", theme: "rest", when: hour(17, 23) },
  { cat: "chat", text: "Found a quiet spot?", theme: "focus" },
  { cat: "nudge", text: "Let us get one thing done", theme: "start" },
  { cat: "nudge", text: "A short one today?", theme: "time" },
  { cat: "nudge", text: "Five questions, {name}?", bare: "Five questions?", theme: "start" },
  { cat: "nudge", text: "Shall we, {name}?", bare: "Shall we?", theme: "start" },
  { cat: "nudge", text: "Let us make a dent in it", theme: "steady" },
  { cat: "nudge", text: "Back to it, {name}?", bare: "Back to it?", theme: "steady" },
  { cat: "nudge", text: "One more topic, {name}?", bare: "One more topic?", theme: "steady" },
  { cat: "return", text: "Good to have you back, {name}", bare: "Good to have you back", when: away(3) },
  { cat: "return", text: "It has been a while, {name}", bare: "It has been a while", when: away(7) },
  { cat: "return", text: "Your place is still here", when: away(7) },
  {
    cat: "return",
    text: "Easy start today, {name}?",
    bare: "Easy start today?",
    theme: "start",
    when: away(3),
  },
  { cat: "return", text: "No catching up needed, just begin", theme: "start", when: away(14) },
  {
    cat: "return",
    text: "Back again, {name}",
    bare: "Back again",
    when: ({ streak, daysAway = 0 }) => streak >= 2 && daysAway <= 1,
  },
  {
    cat: "return",
    text: "You have been busy, {name}",
    bare: "You have been busy",
    theme: "steady",
    when: streakOf(5),
  },
  {
    cat: "return",
    text: "You keep showing up, {name}",
    bare: "You keep showing up",
    theme: "steady",
    when: streakOf(7),
  },
  { cat: "return", text: "A regular, I see", theme: "steady", when: streakOf(7) },
  { cat: "hour", text: "Good morning, {name}", bare: "Good morning", when: hour(5, 12) },
  { cat: "hour", text: "Morning, {name}", bare: "Morning", when: hour(5, 11) },
  { cat: "hour", text: "Up early, {name}?", bare: "Up early?", when: hour(4, 6) },
  { cat: "hour", text: "Before the house wakes up", theme: "focus", when: hour(4, 6) },
  { cat: "hour", text: "Good afternoon, {name}", bare: "Good afternoon", when: hour(12, 17) },
  { cat: "hour", text: "Afternoon, {name}", bare: "Afternoon", when: hour(12, 17) },
  { cat: "hour", text: "Good evening, {name}", bare: "Good evening", when: hour(17, 22) },
  { cat: "hour", text: "Evening, {name}", bare: "Evening", when: hour(17, 22) },
  { cat: "hour", text: "Evening shift, {name}?", bare: "Evening shift?", when: hour(18, 22) },
  { cat: "hour", text: "Studying late, {name}?", bare: "Studying late?", theme: "rest", when: hour(22, 2) },
  { cat: "hour", text: "Still up, {name}?", bare: "Still up?", theme: "rest", when: hour(23, 4) },
  { cat: "hour", text: "Quiet hours, {name}", bare: "Quiet hours", theme: "focus", when: hour(22, 4) },
  { cat: "occasion", text: "Welcome, {name}", bare: "Welcome", when: ({ firstVisit }) => firstVisit },
  { cat: "occasion", text: "Happy Monday, {name}", bare: "Happy Monday", when: all(on("mon"), hour(5, 20)) },
  { cat: "occasion", text: "New week, {name}", bare: "New week", when: all(on("mon"), hour(5, 20)) },
  {
    cat: "occasion",
    text: "Friday already, {name}",
    bare: "Friday already",
    when: all(on("fri"), hour(5, 22)),
  },
  {
    cat: "occasion",
    text: "A slow Saturday, {name}?",
    bare: "A slow Saturday?",
    when: all(on("sat"), hour(7, 18)),
  },
  {
    cat: "occasion",
    text: "Easy Sunday, {name}?",
    bare: "Easy Sunday?",
    theme: "rest",
    when: all(on("sun"), hour(7, 20)),
  },
  {
    cat: "occasion",
    text: "Today is the day, {name}",
    bare: "Today is the day",
    theme: "exam",
    when: examIn(0),
  },
  { cat: "occasion", text: "Go well today, {name}", bare: "Go well today", theme: "exam", when: examIn(0) },
  { cat: "occasion", text: "Tomorrow, {name}", bare: "Tomorrow is the day", theme: "exam", when: examIn(1) },
  {
    cat: "occasion",
    text: "Last few days, {name}",
    bare: "Last few days",
    theme: "exam",
    when: examIn(2, 7),
  },
];

/** Students' stored visits hold these ids, which count the table's rows: add rows only at the end. */
export const GREETINGS: Greeting[] = TABLE.map((greeting, at) => ({ id: `g-${at}`, ...greeting }));
