import { Tabs as Primitive } from "radix-ui";
import type { MouseEvent, ReactNode } from "react";
import type { Choice } from "./choices.tsx";

interface TabsProps<Id extends string> {
  /** `count` appears beside the label unless it is 0. */
  items: readonly (Choice<Id> & { count?: number })[];
  value: Id;
  onChange: (id: Id) => void;
  label: string;
  /** A heading at the start of the tabs' line. */
  heading?: ReactNode;
  /** The content of the current tab. */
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
          // Only the current tab's panel exists in the DOM.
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

/** Prevents the focus ring, which browsers show because the library focuses a clicked tab by script. */
const focusWithoutRing = ({ currentTarget }: MouseEvent<HTMLElement>) =>
  currentTarget.focus({ focusVisible: false } as FocusOptions);
