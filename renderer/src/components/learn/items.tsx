import { Each } from "~/components/each.tsx";
import { Rich } from "./rich.tsx";

/** A list of short texts. */
export function Items({ items, isOrdered }: { items: string[]; isOrdered?: boolean }) {
  const Element = isOrdered ? "ol" : "ul";
  return (
    <Element className="items">
      <Each of={items}>
        {(item) => (
          <li>
            <Rich md={item} />
          </li>
        )}
      </Each>
    </Element>
  );
}
