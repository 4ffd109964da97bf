import type { ReactNode } from "react";

/** A number below its caption, for use inside a `dl`. */
export const StatTile = ({ label, value }: { label: string; value: ReactNode }) => (
  <div>
    <dt className="note">{label}</dt>
    <dd className="lead tabular-nums">{value}</dd>
  </div>
);
