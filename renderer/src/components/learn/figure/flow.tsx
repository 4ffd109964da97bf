import clsx from "clsx";
import { Fragment } from "react";
import type { FlowFigure } from "#common/learn/figures.ts";
import { FigureText } from "../rich.tsx";
import { lineInk } from "./inks.ts";

/** A row of boxes, joined by arrows. */
export function Flow({ figure, alt }: { figure: FlowFigure; alt: string }) {
  const { nodes, links, direction } = figure;
  return (
    <div className={clsx("flow", direction === "right" && "right")}>
      <p className="sr-only">{alt}</p>
      <ol>
        {nodes.map(({ id, title, md, ink = "primary" }, at) => {
          const next = nodes[at + 1];
          const link = links.find(({ from, to }) => from === id && to === next?.id);
          return (
            <Fragment key={id}>
              <li className="flow-node" style={{ borderColor: lineInk(ink) }}>
                <strong className="strong block">{title}</strong>
                {md && (
                  <span className="text-muted-foreground">
                    <FigureText md={md} />
                  </span>
                )}
              </li>
              {next && (
                <li className="flow-link" aria-hidden={!link?.label}>
                  <span aria-hidden>↓</span>
                  {link?.label && <span className="note">{link.label}</span>}
                </li>
              )}
            </Fragment>
          );
        })}
      </ol>
    </div>
  );
}
