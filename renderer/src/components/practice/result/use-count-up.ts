import { useEffect, useState } from "react";

const DURATION_MS = 700;

/** Animates a number from 0 to the target; without animation if the student prefers reduced motion. */
export function useCountUp(target: number) {
  const [shown, setShown] = useState(0);
  useEffect(() => {
    const startedAt = performance.now();
    const isStill = matchMedia("(prefers-reduced-motion: reduce)").matches;
    let frame = requestAnimationFrame(function show(now) {
      const progress = isStill ? 1 : Math.min(1, Math.max(0, now - startedAt) / DURATION_MS);
      setShown(Math.round(target * (1 - (1 - progress) ** 3)));
      if (progress < 1) frame = requestAnimationFrame(show);
    });
    return () => cancelAnimationFrame(frame);
  }, [target]);
  return shown;
}
