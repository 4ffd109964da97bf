import "../learn/figure/figure.css";
import { useEffect, useState } from "react";

const PREPARING_LINES = [
  "Working out where to start",
  "Choosing an example you will recognise",
  "Deciding what you can skip",
  "Writing the check question",
];
const LINE_MS = 1900;

/** An empty board, shown while the lesson loads. */
export function Preparing() {
  const [line, setLine] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setLine((line) => (line + 1) % PREPARING_LINES.length), LINE_MS);
    return () => clearInterval(timer);
  }, []);
  return (
    <div role="status" className="board dark stage-wait">
      <p className="lead">Zorby is preparing your lesson</p>
      <p className="text-muted-foreground">{PREPARING_LINES[line]}</p>
    </div>
  );
}
