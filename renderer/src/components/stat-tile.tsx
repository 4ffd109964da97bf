import type { ReactNode } from "react";

/** A caption over a figure; several of them stand in a `dl`. */
export const StatTile = ({ label, value }: { label: string; value: ReactNode }) => (
  <div>
    <dt className="note">{label}</dt>
    <dd className="lead tabular-nums">{value}</dd>
  </div>
);
