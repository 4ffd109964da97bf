export type Theme =
  | "start"
  | "steady"
  | "focus"
  | "mistakes"
  | "curiosity"
  | "method"
  | "rest"
  | "courage"
  | "exam"
  | "time"
  | "patience";

export interface Quotation {
  id: string;
  theme: Theme;
  text: string;
  by: string;
  /** Title and year of the source. Only quotations of real people have it and a `url` with the full text. */
  work?: string;
  url?: string;
}

export const OWN_VOICE = "Vazuzevu";

/** Quotations that are out of copyright. Each was checked against the text at its `url`. */
const PERSONS: Quotation[] = [
  {
    id: "p-johnson-rambler",
    theme: "curiosity",
    text: "Curiosity is one of the permanent and certain characteristics of a vigorous intellect.",
    by: "Samuel Johnson",
    work: "The Rambler, No. 103 (1751)",
    url: "https://en.wikisource.org/wiki/Page:Johnson_-_Rambler_2.djvu/295",
  },
  {
    id: "p-douglass-emancipation",
    theme: "courage",
    text: "If there is no struggle there is no progress.",
    by: "Frederick Douglass",
    work: "West India Emancipation, speech at Canandaigua (1857)",
    url: "https://frederickdouglasspapersproject.com/s/digitaledition/item/10509",
  },
  {
    id: "p-bacon-studies",
    theme: "method",
    text: "Reading maketh a full man; conference a ready man; and writing an exact man.",
    by: "Francis Bacon",
    work: "Of Studies (1625)",
    url: "https://www.gutenberg.org/ebooks/575",
  },
  {
    id: "p-kipling-serving-men",
    theme: "curiosity",
    text: "I keep six honest serving-men: (They taught me all I knew) Their names are What and Where and When And How and Why and Who.",
    by: "Rudyard Kipling",
    work: "Just So Stories (1902)",
    url: "https://www.gutenberg.org/ebooks/2781",
  },
  {
    id: "p-longfellow-psalm",
    theme: "start",
    text: "Let us, then, be up and doing, With a heart for any fate.",
    by: "Henry Wadsworth Longfellow",
    work: "A Psalm of Life (1838)",
    url: "https://www.gutenberg.org/ebooks/1365",
  },
  {
    id: "p-shakespeare-measure",
    theme: "courage",
    text: "Our doubts are traitors, And make us lose the good we oft might win, By fearing to attempt.",
    by: "William Shakespeare",
    work: "Measure for Measure (about 1604)",
    url: "https://www.gutenberg.org/ebooks/1530",
  },
  {
    id: "p-henley-invictus",
    theme: "courage",
    text: "I am the master of my fate: I am the captain of my soul.",
    by: "William Ernest Henley",
    work: "Invictus (1888)",
    url: "https://www.gutenberg.org/ebooks/1568",
  },
  {
    id: "p-trollope-autobiography",
    theme: "steady",
    text: "A small daily task, if it be really daily, will beat the labours of a spasmodic Hercules.",
    by: "Anthony Trollope",
    work: "An Autobiography (1883)",
    url: "https://www.gutenberg.org/ebooks/5978",
  },
  {
    id: "p-washington-slavery",
    theme: "courage",
    text: "Success is to be measured not so much by the position that one has reached in life as by the obstacles which he has overcome while trying to succeed.",
    by: "Booker T. Washington",
    work: "Up from Slavery (1901)",
    url: "https://www.gutenberg.org/ebooks/2376",
  },
  {
    id: "p-laozi-journey",
    theme: "start",
    text: "The journey of a thousand lî commenced with a single step.",
    by: "Lao Tzu",
    work: "Tao Te Ching 64, translated by James Legge (1891)",
    url: "https://www.gutenberg.org/ebooks/216",
  },
  {
    id: "p-franklin-wealth",
    theme: "steady",
    text: "Little strokes fell great oaks.",
    by: "Benjamin Franklin",
    work: "The Way to Wealth (1758)",
    url: "https://www.gutenberg.org/ebooks/43855",
  },
  {
    id: "p-lincoln-reavis",
    theme: "courage",
    text: "Always bear in mind that your own resolution to succeed, is more important than any other one thing.",
    by: "Abraham Lincoln",
    work: "Letter to Isham Reavis (1855)",
    url: "https://papersofabrahamlincoln.org/documents/D200867",
  },
  {
    id: "p-johnson-rasselas",
    theme: "steady",
    text: "Few things are impossible to diligence and skill.",
    by: "Samuel Johnson",
    work: "Rasselas (1759)",
    url: "https://www.gutenberg.org/ebooks/652",
  },
  {
    id: "p-chesterfield-minutes",
    theme: "time",
    text: "I recommend to you to take care of the minutes; for hours will take care of themselves.",
    by: "Lord Chesterfield",
    work: "Letters to His Son (6 November 1747)",
    url: "https://www.gutenberg.org/ebooks/3351",
  },
];

/** Students' saved quotations hold ids that count these rows: add rows only at the end. */
const OWN_SAYINGS: [Theme, string][] = [
  ["start", "Open the book. The rest of the evening follows."],
  ["start", "The first question is the heaviest. Lift that one."],
  ["start", "You don't need to feel ready. You need a biro and one page."],
  ["start", "Ten minutes is a real start."],
  ["start", "Begin with the topic you can name."],
  ["start", "A page half understood is easier to mend than a page not opened."],
  ["steady", "A few questions a day leave a long trail by exam week."],
  ["steady", "Small work, done again tomorrow, stops being small."],
  ["steady", "The day you nearly skipped counts as much as the others."],
  ["steady", "Keep the habit short enough to keep."],
  ["steady", "Nobody claps for the middle of the work. Do it anyway."],
  ["steady", "Come back tomorrow. That is most of the method."],
  ["focus", "One subject on the table, the others in the bag."],
  ["focus", "Put the phone where you would have to stand up for it."],
  ["focus", "Read the question as if it were the only one."],
  ["focus", "Half an hour with your whole mind is a good evening's work."],
  ["focus", "When your mind wanders, write down where it went and go on."],
  ["focus", "Quiet can be made: a shut door, a clear desk, one task."],
  ["mistakes", "A wrong answer is a map with one road marked."],
  ["mistakes", "Find out why you were wrong, and the next mark is yours."],
  ["mistakes", "The question you missed twice is the one to explain to a friend."],
  ["mistakes", "Mark your work as you would mark a friend's."],
  ["mistakes", "Better wrong here than wrong in the hall."],
  ["mistakes", "Keep your mistakes. No revision list is shorter."],
  ["mistakes", "Was it a slip or a gap? They need different cures."],
  ["curiosity", "Ask why once more than the book does."],
  ["curiosity", "Somewhere in this topic is a thing you will want to tell somebody."],
  ["curiosity", "If it seems dull, ask it a better question."],
  ["curiosity", "Every formula began with somebody who wanted to know."],
  ["curiosity", "Physics is already happening in your kitchen."],
  ["curiosity", "Every word you know was new to you once."],
  ["method", "Close the book and say it aloud. What you can't say, read again."],
  ["method", "Work the example with its answer covered."],
  ["method", "Write the unit beside the number, and errors have fewer places to hide."],
  ["method", "Two short sessions on two days hold better than one long one."],
  ["method", "Mix the topics. The exam will."],
  ["method", "Draw it, however badly. Now you have something to point at."],
  ["method", "Past questions first, then notes on what they showed you."],
  ["rest", "Sleep is when today's reading finds its place."],
  ["rest", "A tired hour costs more than it gives."],
  ["rest", "Drink some water. The question will wait."],
  ["rest", "Stop while you still know where to go on tomorrow."],
  ["rest", "Rest belongs on the timetable. Write it in."],
  ["courage", "Give the subject you avoid your first ten minutes."],
  ["courage", "Not knowing yet is where every answer begins."],
  ["courage", "Ask in class. Somebody else was hoping you would."],
  ["courage", "Hard means you have reached the part worth learning."],
  ["courage", "You have learnt difficult things before. You learnt to read."],
  ["courage", "Try the question before you look at the options."],
  ["exam", "Read the instructions twice. They cost nothing and save marks."],
  ["exam", "Do the ones you know, then come back for the others."],
  ["exam", "In an objective paper the easy questions count as much as the hard ones."],
  ["exam", "Leave nothing blank. A guess can score."],
  ["exam", "Breathe out slowly, then turn the page."],
  ["exam", "The hall is only a room, and you have practised for it."],
  ["exam", "Arrive early. Calm takes a while to sit down."],
  ["time", "The half hour before supper is still half an hour."],
  ["time", "Five minutes of planning can save the evening."],
  ["time", "Decide today what you will open first tomorrow."],
  ["time", "Waiting for the bus is six flashcards long."],
  ["time", "An hour used today is worth a day promised."],
  ["patience", "It will be slow, and then one day it will be obvious."],
  ["patience", "Let a hard topic rest overnight. It is often smaller in the morning."],
  ["patience", "Understanding keeps its own timetable. Keep the appointment."],
  ["patience", "You are not behind. You are on this page."],
  ["patience", "Yams don't grow faster for being dug up to look."],
];

export const QUOTES: Quotation[] = [
  ...PERSONS,
  ...OWN_SAYINGS.map(([theme, text], at) => ({ id: `s-${at}`, theme, text, by: OWN_VOICE })),
];

export const quoteById = (id: string) => QUOTES.find((quote) => quote.id === id);
