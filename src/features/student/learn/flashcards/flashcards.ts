import { flashcards } from "#common/api/flashcards.ts";
import { messageOf } from "#common/failure.ts";
import { call, errorResponse } from "~/lib/api/call.ts";
import { ApiError } from "~/lib/api/client.ts";
import { ALL_CARDS, bankDeckOf, cardsIn, DUE_CARDS, MY_CARDS, ownCard } from "~/lib/flashcards/decks.ts";
import { addOwnCard, moveOwnCard } from "~/lib/flashcards/own-cards.ts";
import {
  cardOf,
  graded,
  moved,
  reshuffled,
  type StudyCard,
  startSession as sessionOf,
  tallyOf,
} from "~/lib/flashcards/study-session.ts";
import { unitLabel } from "~/lib/library/library-progress.ts";
import { noteStudy } from "~/lib/practice/history/activity-days.ts";
import { stored } from "~/lib/storage/stored.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { publish } from "../../../../core/publish.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { pageSubject } from "../page-subject.ts";
import { emptyState } from "../page-top.ts";
import { cardDialog } from "./card-dialog.ts";
import { deckPicker, decksOf } from "./deck-picker.ts";
import { studyView } from "./study-view.ts";

const CARDS_AT_ONCE = 10;

const subject = pageSubject();
let hasBank = false;
/** The current or last deck; null before the first session. */
let deckId: string | null = null;
let session = sessionOf([]);

const back = el("a", { className: "icon-button", title: "Back" }, icon("arrow-left"));
const deckTitle = el("p", { className: "note", role: "status" }, "Loading…");
const known = el("b", { className: "title" });
const unknown = el("b", { className: "title" });
const view = el("div", { className: "view" });
const study = studyView({ gradeCard, nextCard, prevCard });
const creator = cardDialog(addCard);
const generate = el("button", { className: "action primary", onclick: generateWithAI }, "Generate with AI");

show(
  el(
    "main",
    { className: "cards" },
    el(
      "header",
      { className: "top" },
      back,
      el("div", { className: "grow" }, el("h1", { className: "title" }, `${subject} Flashcards`), deckTitle),
      el("p", { className: "count" }, known, el("span", { className: "note" }, "Known")),
      el("p", { className: "count" }, unknown, el("span", { className: "note" }, "Review")),
      el(
        "button",
        { className: "action compact", title: "Add Card", onclick: creator.open },
        icon("plus"),
        el("span", {}, "Add Card"),
      ),
      el("button", { className: "icon-button", title: "Shuffle", onclick: shuffleDeck }, icon("shuffle")),
    ),
    view,
  ),
);
leadBack(addressOf("learn"));
showTally();
publish({
  FlashcardApp: {
    subject,
    get deckId() {
      return deckId;
    },
    get deck() {
      return session.cards;
    },
    get currentIndex() {
      return session.position;
    },
    get session() {
      return { ...tallyOf(session), graded: session.grades };
    },
    init,
    renderDeckPicker,
    startSession,
    renderCard,
    flipCard: study.flipCard,
    gradeCard,
    nextCard,
    prevCard,
    shuffleDeck,
    restart,
    generateWithAI,
    openCreator: creator.open,
    closeCreator: creator.close,
    saveCard: creator.saveCard,
  },
});
void init();

async function init() {
  try {
    await db.init();
    hasBank = true;
  } catch (failure) {
    console.warn("DB flashcard load failed:", messageOf(failure));
  }
  const wanted = new URLSearchParams(location.search).get("deck");
  if (wanted) startSession(wanted);
  else renderDeckPicker();
}

function renderDeckPicker() {
  const decks = decksOf(subject, hasBank);
  if (decks.total === 0) return showEmpty();
  if (decks.list.length === 1) {
    startSession(ALL_CARDS);
    // With a single deck there is no list of decks to return to.
    return leadBack(addressOf("learn"));
  }
  leadBack(addressOf("learn"));
  deckTitle.textContent = counted(decks.total, "card");
  showView(deckPicker(decks, startSession));
}

function startSession(deck: string) {
  deckId = deck;
  const own = stored.ownFlashcards(subject).read();
  const cards = cardsIn(deck, deck === MY_CARDS ? [] : bankCards(deck), own, new Date());
  if (cards.length > 0) {
    leadBack(addressOf("flashcards", { subject }));
    return begin(cards);
  }
  // If no card can be read, the list of decks would start this session again and again.
  if (deck === ALL_CARDS) showEmpty();
  else renderDeckPicker();
}

function bankCards(deck: string) {
  if (!hasBank) return [];
  try {
    return db.getFlashcards(subject, bankDeckOf(deck)).map(({ last_reviewed, next_review, ...card }) => ({
      ...card,
      lastReviewed: last_reviewed,
      nextReview: next_review,
    }));
  } catch (failure) {
    console.warn("deck load failed", messageOf(failure));
    return [];
  }
}

function begin(cards: readonly StudyCard[]) {
  session = sessionOf(cards);
  showDeckTitle();
  showTally();
  renderCard();
}

function renderCard() {
  const card = cardOf(session);
  if (!card) return;
  study.show(card, session.position, session.cards.length);
  showView(study.element);
}

/** Also works before the card is turned over. */
function gradeCard(isKnown: boolean) {
  const card = cardOf(session);
  if (!card) return;
  const { position } = session;
  session = graded({ ...session, isFlipped: true }, isKnown ? "known" : "unknown", new Date());
  noteStudy([Date.now()]);
  const box = session.cards[position]?.box ?? card.box;
  if (card.source === "local") moveOwnCard(subject, card, box);
  else if (card.id) saveProgress(card.id, box);
  showTally();
  goOn();
}

function saveProgress(id: string, box: number) {
  try {
    db.updateFlashcardProgress(id, box);
  } catch (failure) {
    console.warn("progress save failed", messageOf(failure));
  }
}

function nextCard() {
  session = moved(session, 1);
  goOn();
}

function prevCard() {
  session = moved(session, -1);
  renderCard();
}

function goOn() {
  if (cardOf(session)) renderCard();
  else showDone();
}

/** At the end of a session, this changes the order for the next one. */
function shuffleDeck() {
  session = { ...reshuffled(session, Math.random), position: 0 };
  if (study.element.isConnected) renderCard();
}

function restart() {
  begin(session.cards);
}

function showDone() {
  const { known, unknown } = tallyOf(session);
  showView(
    emptyState(
      "Session Complete!",
      `You reviewed ${counted(known + unknown, "card")}. ${known} known, ${unknown} need more practice.`,
      el(
        "div",
        { className: "line" },
        el("button", { className: "action primary", onclick: restart }, "Study Again"),
        el("a", { className: "action", href: addressOf("learn") }, "Back to Learn"),
      ),
    ),
  );
}

function showEmpty() {
  deckTitle.textContent = counted(0, "card");
  showView(
    emptyState(
      "No flashcards yet",
      `Generate a deck with AI or add your own cards to start studying ${subject}.`,
      el(
        "div",
        { className: "line" },
        generate,
        el("button", { className: "action", onclick: creator.open }, "Add a card manually"),
      ),
    ),
  );
}

async function generateWithAI() {
  generate.disabled = true;
  generate.textContent = "Generating…";
  try {
    takeGenerated(await generatedCards());
  } catch (failure) {
    // The client's messages end with advice, which the next line gives already.
    const reason = failure instanceof ApiError ? failure.message.replace(/\. .*/, ".") : messageOf(failure);
    void say(`Could not generate flashcards: ${reason}\nCheck your connection and try again.`);
  }
  generate.disabled = false;
  generate.textContent = "Generate with AI";
}

async function generatedCards() {
  const body = { subject, count: CARDS_AT_ONCE };
  const answer = await call(flashcards.generate, { body, isAnonymous: true }).catch(
    errorResponse(flashcards.generate),
  );
  if (!answer.success || answer.flashcards.length === 0) throw new Error(answer.error || "No cards returned");
  return answer.flashcards;
}

/** Without the question bank the cards can still be studied, but they aren't saved. */
function takeGenerated(cards: { front: string; back: string }[]) {
  if (!hasBank) {
    deckId = ALL_CARDS;
    return begin(cards.map(({ front, back }) => ({ ...ownCard({ q: front, a: back }), id: null })));
  }
  try {
    db.insertGeneratedFlashcards(subject, cards);
  } catch (failure) {
    console.warn("AI insert failed", messageOf(failure));
  }
  renderDeckPicker();
}

/** Adds the card to the current session, or updates the list of decks if there is none. */
function addCard(front: string, back: string) {
  const card = ownCard(addOwnCard(subject, front, back));
  if (deckId === null) return renderDeckPicker();
  const { length } = session.cards;
  session = { ...session, cards: [...session.cards, card], position: length };
  showDeckTitle();
  renderCard();
}

function showDeckTitle() {
  deckTitle.textContent = `${subject} • ${deckName(deckId ?? ALL_CARDS)} • ${counted(session.cards.length, "card")}`;
}

const DECK_NAMES: Record<string, string> = {
  [ALL_CARDS]: "All decks",
  [DUE_CARDS]: "Due today",
  [MY_CARDS]: "My Cards",
};
function deckName(id: string) {
  return DECK_NAMES[id] ?? unitLabel(id);
}

function showTally() {
  const tally = tallyOf(session);
  known.textContent = String(tally.known);
  unknown.textContent = String(tally.unknown);
}

/** Moves the focus to the new view's first button if the focused element was in the old one. */
function showView(shown: HTMLElement) {
  if (view.firstChild === shown) return;
  const hadFocus = view.contains(document.activeElement);
  fill(view, shown);
  if (hadFocus) shown.querySelector("button")?.focus();
}

function leadBack(href: string) {
  back.href = href;
}
