import clsx from "clsx";
import type { LucideIcon } from "lucide-react";
import { DropdownMenu as Primitive } from "radix-ui";
import { type ReactElement, useRef } from "react";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { Link } from "./link.tsx";

interface MenuItem {
  label: string;
  icon?: LucideIcon;
  onSelect?: () => void;
  /** Makes the entry a link. */
  href?: PagePath;
  destructive?: boolean;
  disabled?: boolean;
}

interface MenuProps {
  /** The button that opens the menu. */
  trigger: ReactElement;
  /** Entries that are `false` are skipped, so that conditions can be written inline. */
  items: readonly (MenuItem | false)[];
}

export function Menu({ trigger, items }: MenuProps) {
  const button = useRef<HTMLButtonElement>(null);
  const isByKeyboard = useRef(false);

  // Prevents the focus ring, which browsers show if a menu returns the focus to its button after a click.
  const returnFocus = (closing: Event) => {
    if (isByKeyboard.current) return;
    closing.preventDefault();
    button.current?.focus({ focusVisible: false } as FocusOptions);
  };

  return (
    <Primitive.Root>
      <Primitive.Trigger ref={button} asChild>
        {trigger}
      </Primitive.Trigger>
      <Primitive.Portal>
        <Primitive.Content
          align="end"
          sideOffset={6}
          collisionPadding={8}
          className="menu"
          onKeyDown={() => {
            isByKeyboard.current = true;
          }}
          onPointerMove={() => {
            isByKeyboard.current = false;
          }}
          onCloseAutoFocus={returnFocus}
        >
          {items.map((item) => item && <Entry key={item.label} item={item} />)}
        </Primitive.Content>
      </Primitive.Portal>
    </Primitive.Root>
  );
}

function Entry({ item: { label, icon: Icon, onSelect, href, destructive, disabled } }: { item: MenuItem }) {
  const words = (
    <>
      {Icon && <Icon size={18} />}
      {label}
    </>
  );
  return (
    <Primitive.Item
      className={clsx("menu-item", destructive && "destructive")}
      disabled={disabled}
      onSelect={onSelect}
      asChild={href !== undefined}
    >
      {href === undefined ? words : <Link to={href}>{words}</Link>}
    </Primitive.Item>
  );
}
