import type { KeyTerm } from "#common/learn/documents.ts";
import { Each } from "~/components/each.tsx";
import { Rich } from "./rich.tsx";

export const KeyTerms = ({ terms }: { terms?: KeyTerm[] }) => (
  <dl className="grid gap-3.5">
    <Each of={terms}>
      {({ term, meaning }) => (
        <div>
          <dt className="strong">
            <Rich md={term} />
          </dt>
          <dd>
            <Rich md={meaning} />
          </dd>
        </div>
      )}
    </Each>
  </dl>
);
