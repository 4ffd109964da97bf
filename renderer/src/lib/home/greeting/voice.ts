import { fnv1a } from "#common/fnv1a.ts";
import { GREETINGS, type Greeting, renderGreeting, type VoiceContext } from "./greetings.ts";
import { OWN_VOICE, QUOTES, type Quotation, quoteById } from "./quotations.ts";

/** Greetings and quotations shown on earlier visits, so that each waits until the others have been shown. */
export interface VoiceMemory {
  /** Part of the day in which the last greeting was chosen, as `visitSlot` returns it. */
  slot?: string;
  /** Time of the last visit, in epoch milliseconds. */
  at?: number;
  /** Ids of the last greeting and quotation. */
  g?: string;
  q?: string;
  /** Ids of all remembered greetings and quotations, latest last. */
  gs?: string[];
  qs?: string[];
  /** Categories of the last greetings. */
  cats?: string[];
}

export interface VoicePick {
  greeting: string;
  greetingId: string;
  quote: Quotation;
  memory: VoiceMemory;
  /** False if the previous greeting and quotation are shown again. */
  fresh: boolean;
}

const STALE_MS = 4 * 60 * 60 * 1000;

/** Keeps the greeting and quotation for one part of the day, and chooses new ones after four hours away. */
export function chooseVoice(memory: VoiceMemory, context: VoiceContext): VoicePick {
  const at = context.now.getTime();
  const slot = visitSlot(context.now);
  const isStale = Boolean(memory.at) && at - (memory.at ?? 0) > STALE_MS;
  const shown = GREETINGS.find(({ id }) => id === memory.g);
  const shownQuote = quoteById(memory.q ?? "");
  // "Tomorrow is the day" must not outlive a change of the exam's date.
  const isTrue = shown?.theme !== "exam" || shown.when?.(context) !== false;
  if (shown && shownQuote && isTrue && memory.slot === slot && !isStale) {
    return pickOf(shown, shownQuote, { ...memory, at }, context, false);
  }

  const { gs = [], qs = [], cats = [] } = memory;
  const greeting = pickGreeting(memory, context, `${slot}:${gs.length}:${isStale}`);
  const quote = pickQuote(memory, context, greeting, slot);
  const next: VoiceMemory = {
    slot,
    at,
    g: greeting.id,
    q: quote.id,
    gs: [...gs, greeting.id].slice(-120),
    qs: [...qs, quote.id].slice(-160),
    cats: [...cats, greeting.cat].slice(-4),
  };
  return pickOf(greeting, quote, next, context, true);
}

/** Returns the part of the day, such as "2026-3-4-late". Hours after midnight belong to the evening before. */
export function visitSlot(now: Date) {
  const hour = now.getHours();
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() - (hour < 5 ? 1 : 0));
  const part = hour < 5 || hour >= 22 ? "late" : hour < 12 ? "morning" : hour < 17 ? "afternoon" : "evening";
  return `${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()}-${part}`;
}

function pickGreeting({ gs = [], cats = [] }: VoiceMemory, context: VoiceContext, seed: string): Greeting {
  const eligible = GREETINGS.filter(({ when }) => !when || when(context));
  const occasions = eligible.filter(({ cat }) => cat === "occasion");
  const special = occasions.filter(({ text, theme }) =>
    context.firstVisit ? text.startsWith("Welcome") : context.examDays === 0 && theme === "exam",
  );
  if (special.length > 0) return pickLeastRecent(special, gs, seed);

  const recent = cats.slice(-2);
  const roll = fnv1a(`${seed}:roll`) % 10;
  if (occasions.length > 0 && roll < 3 && !recent.includes("occasion")) {
    return pickLeastRecent(occasions, gs, seed);
  }
  const returns = eligible.filter(({ cat }) => cat === "return");
  const isBackAgain = (context.daysAway ?? 0) >= 3 || roll < 6;
  if (returns.length > 0 && isBackAgain && cats.at(-1) !== "return") {
    return pickLeastRecent(returns, gs, seed);
  }

  const others = eligible.filter(({ cat }) => cat !== "occasion" && cat !== "return");
  const kinds = [...new Set(others.map(({ cat }) => cat))];
  const rested = kinds.filter((cat) => !recent.includes(cat));
  const kind = pickBySeed(rested.length > 0 ? rested : kinds, `${seed}:cat`);
  return pickLeastRecent(
    others.filter(({ cat }) => cat === kind),
    gs,
    seed,
  );
}

function pickQuote({ q, qs = [] }: VoiceMemory, context: VoiceContext, greeting: Greeting, slot: string) {
  const hour = context.now.getHours();
  const isLate = hour >= 22 || hour < 4;
  const unwanted = [greeting.theme, quoteById(q ?? "")?.theme, isLate && "start"];
  const varied = QUOTES.filter(({ theme }) => !unwanted.includes(theme));
  const forTheDay = varied.filter(({ theme }) => theme === "exam" || theme === "courage");
  const candidates = context.examDays === 0 && forTheDay.length > 0 ? forTheDay : varied;

  const wantsPerson = fnv1a(`${slot}:kind:${qs.length}`) % 5 === 0;
  const ofKind = candidates.filter(({ by }) => (by !== OWN_VOICE) === wantsPerson);
  return pickLeastRecent(ofKind.length > 0 ? ofKind : candidates, qs, `${slot}:q:${qs.length}`);
}

/** Picks one of the entries that were never shown, else of those shown longest ago. */
export function pickLeastRecent<T extends { id: string }>(entries: T[], shown: string[], seed: string): T {
  const lastShown = new Map(entries.map((entry) => [entry, shown.lastIndexOf(entry.id)]));
  const longestAgo = Math.min(...lastShown.values());
  return pickBySeed(
    entries.filter((entry) => lastShown.get(entry) === longestAgo),
    seed,
  );
}

const pickBySeed = <T>(entries: T[], seed: string) => entries[fnv1a(seed) % entries.length] as T;

const pickOf = (
  greeting: Greeting,
  quote: Quotation,
  memory: VoiceMemory,
  { name }: VoiceContext,
  fresh: boolean,
): VoicePick => ({
  greeting: renderGreeting(greeting, name),
  greetingId: greeting.id,
  quote,
  memory,
  fresh,
});
