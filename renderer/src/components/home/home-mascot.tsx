import clsx from "clsx";
import { useEffect, useState, useSyncExternalStore } from "react";
import { shadeColor } from "~/lib/home/shade-color.ts";
import styles from "./mascot.css?inline";

const COVER = "#1E3A8A";
const PAGES = [
  { x: 14, shade: -30, opacity: 1 },
  { x: 9, shade: -18, opacity: 0.75 },
  { x: 5, shade: -8, opacity: 0.45 },
];
const STARS = ["#FBBF24", "#F472B6", "#34D399", "#60A5FA", "#A78BFA", "#FB923C"];
const CELEBRATION_MS = 850;
const LOOK_MS = 2800;

/** A small book with a face that looks around, and leaps when it is pressed. It rests while the student is elsewhere. */
export function HomeMascot() {
  const [gaze, setGaze] = useState({ x: 0, y: 0 });
  const [celebrations, setCelebrations] = useState(0);
  const [isCelebrating, setIsCelebrating] = useState(false);
  const isWatched = useSyncExternalStore(onFocusChange, () => document.hasFocus());

  useEffect(addStyles, []);
  useEffect(() => {
    if (!isWatched) return;
    const timer = setInterval(() => setGaze({ x: upTo(4), y: upTo(2.5) }), LOOK_MS);
    return () => clearInterval(timer);
  }, [isWatched]);
  useEffect(() => {
    if (!isCelebrating) return;
    const timer = setTimeout(() => setIsCelebrating(false), CELEBRATION_MS);
    return () => clearTimeout(timer);
  }, [isCelebrating]);

  function celebrate() {
    if (isCelebrating) return;
    setIsCelebrating(true);
    setCelebrations(celebrations + 1);
  }

  const pupil = (
    <span className="mascot-pupil" style={{ transform: `translate(${gaze.x}px, ${gaze.y}px)` }} />
  );
  return (
    <button
      type="button"
      aria-label="Vazuzevu mascot"
      className={clsx("mascot", isCelebrating && "celebrating", !isWatched && "resting")}
      onClick={celebrate}
    >
      <span className="mascot-shadow" />
      <span className="mascot-book">
        <Book />
        <span className="mascot-eye">{pupil}</span>
        <span className="mascot-eye">{pupil}</span>
      </span>
      {celebrations > 0 &&
        STARS.map((colour, place) => (
          <span key={`${colour} ${celebrations}`} className="mascot-star" style={flightOf(colour, place)} />
        ))}
    </button>
  );
}

const Book = () => (
  <svg width="86" height="108" aria-hidden="true">
    {PAGES.map(({ x, shade, opacity }) => (
      <rect
        key={x}
        x={x}
        width="72"
        height="108"
        rx="16"
        fill={shadeColor(COVER, shade)}
        opacity={opacity}
        stroke="#fff"
        strokeOpacity="0.16"
      />
    ))}
    <rect width="72" height="108" rx="16" fill={COVER} />
    <path d="M59 0a13 16 0 0 1 13 16v76a13 16 0 0 1-13 16z" fill={shadeColor(COVER, -12)} />
    <path d="M0 17.5h59v3H0zM0 38h59v3H0z" fill="#fff" opacity="0.16" />
    <path d="M23 82c5.5 6 13.5 6 19 0" fill="none" stroke="#fff" strokeWidth="3.2" strokeLinecap="round" />
  </svg>
);

/** Out from the book's middle, evenly around. */
function flightOf(colour: string, place: number) {
  const angle = ((60 * place - 30) * Math.PI) / 180;
  const [x, y] = [Math.cos(angle), Math.sin(angle)].map((part) => `${(42 * part).toFixed(1)}px`);
  return { background: colour, "--x": x, "--y": y };
}

function onFocusChange(changed: () => void) {
  window.addEventListener("focus", changed);
  window.addEventListener("blur", changed);
  return () => {
    window.removeEventListener("focus", changed);
    window.removeEventListener("blur", changed);
  };
}

const upTo = (pixels: number) => (Math.random() * 2 - 1) * pixels;

function addStyles() {
  const id = "vazuzevu-mascot-styles";
  if (document.getElementById(id)) return;
  document.head.append(Object.assign(document.createElement("style"), { id, textContent: styles }));
}
