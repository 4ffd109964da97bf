/*
 * Animates confetti on a temporary canvas laid over the page. Each frame adds new pieces while the
 * bursts last, moves all pieces by the time since the last frame, drops those that are too old and
 * draws the rest. The loop ends and the canvas goes once no piece is left.
 */
import { el } from "../../../../core/element.ts";

const BURSTS_MS = 2500;
const PIECES_A_BURST = 3;
const SPREAD = 55;
const COLOURS = ["#ffffff", "#ffb627", "#e5484d"];
/** Physics in pixels and seconds. */
const SPEED = 900;
/**
 * Share of the speed lost per second: a frame of 0.02 s takes off 3.2%.
 */
const DRAG = 1.6;
const GRAVITY = 620;
const LIFE = 3;

interface Piece {
  x: number;
  y: number;
  across: number;
  down: number;
  age: number;
  colour: string;
}

/** Throws confetti from both edges of the page for a few seconds, then removes its canvas. */
export function throwConfetti() {
  const canvas = el("canvas", { className: "confetti", width: innerWidth, height: innerHeight });
  const surface = canvas.getContext("2d");
  if (!surface) return;
  document.body.append(canvas);
  const startedAt = performance.now();
  let drawnAt = startedAt;
  let pieces: Piece[] = [];

  requestAnimationFrame(function draw(now) {
    const seconds = (now - drawnAt) / 1000;
    drawnAt = now;
    // 60 degrees points up and inwards from the left edge, 120 from the right one.
    if (now - startedAt < BURSTS_MS) pieces.push(...burst(0, 60), ...burst(canvas.width, 120));
    pieces = pieces.map((piece) => moved(piece, seconds)).filter(({ age }) => age < LIFE);
    if (pieces.length === 0) return canvas.remove();

    surface.clearRect(0, 0, canvas.width, canvas.height);
    for (const { x, y, age, colour } of pieces) {
      // Fades evenly: at 1.5 of 3 seconds a piece is half transparent.
      surface.globalAlpha = 1 - age / LIFE;
      surface.fillStyle = colour;
      // The changing height makes the pieces look as if they were turning.
      surface.fillRect(x, y, 10, 2 + 8 * Math.abs(Math.sin(6 * age)));
    }
    requestAnimationFrame(draw);
  });
}

const burst = (x: number, angle: number) => Array.from({ length: PIECES_A_BURST }, () => pieceFrom(x, angle));

/** `angle` is in degrees, counter-clockwise from the right. */
function pieceFrom(x: number, angle: number): Piece {
  // The random part is within 27.5 degrees either way, so 60 becomes 32.5 to 87.5.
  const direction = ((angle + (Math.random() - 0.5) * SPREAD) * Math.PI) / 180;
  const speed = SPEED * (0.5 + Math.random());
  // The canvas's y axis points down, so an upward throw needs a negative `down`.
  return {
    x,
    y: 0.6 * innerHeight,
    across: speed * Math.cos(direction),
    down: -speed * Math.sin(direction),
    age: 0,
    colour: COLOURS[Math.floor(Math.random() * COLOURS.length)] as string,
  };
}

const moved = ({ x, y, across, down, age, colour }: Piece, seconds: number): Piece => ({
  x: x + across * seconds,
  y: y + down * seconds,
  across: across * (1 - DRAG * seconds),
  down: down * (1 - DRAG * seconds) + GRAVITY * seconds,
  age: age + seconds,
  colour,
});
