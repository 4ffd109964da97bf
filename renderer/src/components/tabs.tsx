import { Tabs as Primitive } from "radix-ui";
import type { MouseEvent, ReactNode } from "react";
import type { Choice } from "./choices.tsx";

interface TabsProps<Id extends string> {
  /** A count stands beside the words; none when it is 0. */
  items: readonly (Choice<Id> & { count?: number })[];
  value: Id;
  onChange: (id: Id) => void;
  label: string;
  /** Stands at the beginning of the tabs' line. */
  heading?: ReactNode;
  /** What the current tab shows. */
  children: ReactNode;
}

export function Tabs<Id extends string>(props: TabsProps<Id>) {
  const { items, value, onChange, label, heading, children } = props;
  const list = (
    <Primitive.List aria-label={label} className="tabs">
      {items.map((item) => (
        <Primitive.Trigger
          key={item.id}
          value={item.id}
          onMouseDown={focusWithoutRing}
          // Only what the current tab shows is there.
          {...(item.id !== value && { "aria-controls": undefined })}
        >
          {item.label} {item.count ? <span className="count">{item.count}</span> : null}
        </Primitive.Trigger>
      ))}
    </Primitive.List>
  );
  return (
    <Primitive.Root value={value} onValueChange={(id) => onChange(id as Id)}>
      {heading ? (
        <header className="tabs-line">
          {heading}
          {list}
        </header>
      ) : (
        list
      )}
      <Primitive.Content value={value}>{children}</Primitive.Content>
    </Primitive.Root>
  );
}

/** The primitive focuses a tab that is pressed by itself, which the browser takes for the keyboard's work. */
const focusWithoutRing = ({ currentTarget }: MouseEvent<HTMLElement>) =>
  currentTarget.focus({ focusVisible: false } as FocusOptions);
