import { runBeat } from "~/lib/explainer/beat-run.ts";
import { type Explainer, wordsOf } from "~/lib/explainer/beats.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { boardItems } from "./board.ts";
import { PACE } from "./pace.ts";
import type { Presenter } from "./presenter.ts";

/** Plays an explainer beat by beat on the whole page. */
export function play(page: HTMLElement, zorby: Presenter, explainer: Explainer) {
  const { beats, title } = explainer;
  let at = 0;
  let isPlaying = true;
  let isMuted = false;
  let words: HTMLElement[] = [];
  /** Stops the current beat, which then calls no more callbacks. */
  let endBeat = () => {};

  const ticks = beats.map(() => el("i", {}));
  const mute = control("", () => setMuted(!isMuted));
  const board = el("section", { className: "board dark", ariaLabel: "Board", onclick: pressBoard });
  const caption = el("p", { className: "caption" });
  const telling = el("div", { className: "telling" });
  const previous = control("Previous", () => goTo(at - 1), "skip-back");
  const pause = control("", () => setPlaying(!isPlaying));
  const hint = el("span", { className: "note hint" });
  const next = control("", goNext);
  const stage = [
    el("header", { className: "head" }, closeLink(), el("span", { className: "ticks" }, ticks), mute),
    board,
    telling,
    el(
      "footer",
      { className: "controls" },
      previous,
      control("Replay", () => setPlaying(true), "rotate-ccw"),
      pause,
      hint,
      next,
    ),
  ];
  addEventListener("pagehide", () => endBeat());
  begin();

  function begin() {
    fill(page, stage);
    // The final screen has moved the presenter to another element.
    fill(telling, zorby.element, caption);
    at = 0;
    setPlaying(true);
  }

  function startBeat() {
    endBeat();
    const beat = beats[at];
    if (!beat) return showDone();
    words = wordsOf(beat.say).map((word) => el("span", {}, `${word} `));
    draw(beat.advance === "tap" ? "Tap to continue" : "Tap to skip");
    zorby.show(beat.expression);
    zorby.talk(false);
    if (!isPlaying) return;
    endBeat = runBeat(beat, isMuted, PACE, { onWord: lightWord, onTalking: zorby.talk, onOver: goNext });
  }

  function draw(whatAPressDoes: string) {
    for (const [place, tick] of ticks.entries()) tick.classList.toggle("done", place <= at);
    fill(board, boardItems(explainer, at));
    board.scrollTop = board.scrollHeight;
    fill(caption, words.length > 0 ? words : "…");
    hint.textContent = whatAPressDoes;
    previous.disabled = at === 0;
    label(mute, isMuted ? "Turn narration on" : "Turn narration off", isMuted ? "volume-x" : "volume-2");
    label(pause, isPlaying ? "Pause" : "Play", isPlaying ? "pause" : "play");
    const isLast = at === beats.length - 1;
    label(next, isLast ? "Finish" : "Next", isLast ? "check" : "skip-forward");
    for (const forward of [next, board]) forward.dataset.actsOn = String(at);
  }

  function lightWord(lit: number) {
    for (const [place, word] of words.entries()) {
      word.className = place < lit ? "said" : place === lit ? "lit" : "";
    }
  }

  function goNext() {
    goTo(at + 1);
  }
  function goTo(beat: number) {
    at = beat;
    startBeat();
  }
  function setPlaying(now: boolean) {
    isPlaying = now;
    startBeat();
  }
  function setMuted(now: boolean) {
    isMuted = now;
    startBeat();
  }
  function pressBoard() {
    if (isPlaying) goNext();
    else setPlaying(true);
  }

  function showDone() {
    endBeat = () => {};
    const onward = el(
      "a",
      { className: "action primary", href: addressOf("learn") },
      "Continue",
      icon("arrow-right"),
    );
    fill(
      page,
      el("header", { className: "head" }, closeLink()),
      el(
        "div",
        { className: "wait done" },
        zorby.element,
        el("h1", { className: "headline" }, "Nice work!"),
        el("p", { className: "reading" }, `You finished “${title}”.`),
        onward,
        el("button", { className: "link", onclick: begin }, "↺ Watch again"),
      ),
    );
    zorby.talk(false);
    zorby.show("celebrate");
    onward.focus();
  }
}

const closeLink = () =>
  el("a", { className: "icon-button", href: addressOf("learn"), title: "Close" }, icon("x"));

function control(title: string, onclick: () => void, drawing?: IconName) {
  const button = el("button", { className: "icon-button", onclick });
  if (drawing) label(button, title, drawing);
  return button;
}

function label(button: HTMLButtonElement, title: string, drawing: IconName) {
  button.title = title;
  fill(button, icon(drawing));
}
