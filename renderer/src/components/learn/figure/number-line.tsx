import type { FigureInk, NumberLineFigure } from "#common/learn/figures.ts";
import { Each } from "~/components/each.tsx";
import { numberText, ticksFrom } from "~/lib/learn/figure-geometry.ts";
import type { DrawnProps } from "./drawn-props.ts";
import { fillInk, lineInk } from "./inks.ts";

export const NUMBER_LINE_SIZE = { w: 360, h: 72 };
const HEIGHT = 36;

/** A number line with marked intervals and points. */
export function NumberLine({ figure }: Pick<DrawnProps<NumberLineFigure>, "figure">) {
  const { min, max, step, ranges, points } = figure;
  const across = (value: number) => 20 + ((value - min) / (max - min)) * 320;
  return (
    <g className="measured">
      <line x1={8} x2={352} y1={HEIGHT} y2={HEIGHT} stroke={lineInk("muted")} strokeWidth={1.5} />
      <Each of={ticksFrom(min, max, step)}>
        {(tick) => (
          <>
            <line
              x1={across(tick)}
              x2={across(tick)}
              y1={31}
              y2={41}
              stroke={lineInk("muted")}
              strokeWidth={1.5}
            />
            <text x={across(tick)} y={60} fill={lineInk("muted")} textAnchor="middle">
              {numberText(tick)}
            </text>
          </>
        )}
      </Each>
      <Each of={ranges}>
        {({ from, to, fromOpen, toOpen, ink = "primary" }) => (
          <>
            <line
              x1={across(from)}
              x2={across(to)}
              y1={HEIGHT}
              y2={HEIGHT}
              stroke={lineInk(ink)}
              strokeWidth={5}
            />
            <Mark x={across(from)} isOpen={fromOpen} ink={ink} />
            <Mark x={across(to)} isOpen={toOpen} ink={ink} />
          </>
        )}
      </Each>
      <Each of={points}>
        {({ x, open, label, ink = "accent" }) => (
          <>
            <Mark x={across(x)} isOpen={open} ink={ink} />
            {label && (
              <text x={across(x)} y={20} fontWeight={600} textAnchor="middle" fill={lineInk("ink")}>
                {label}
              </text>
            )}
          </>
        )}
      </Each>
    </g>
  );
}

/** Hollow if its number isn't included in the interval. */
const Mark = ({ x, isOpen, ink }: { x: number; isOpen?: boolean; ink: FigureInk }) => (
  <circle
    cx={x}
    cy={HEIGHT}
    r={6}
    stroke={lineInk(ink)}
    strokeWidth={2.5}
    fill={isOpen ? lineInk("surface") : fillInk(ink)}
  />
);
