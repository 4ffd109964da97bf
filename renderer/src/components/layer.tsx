import clsx from "clsx";
import { X } from "lucide-react";
import { Dialog as Primitive } from "radix-ui";
import { type ComponentProps, useId, useRef, useState } from "react";
import { focusScreen } from "~/lib/keyboard/screen-focus.ts";
import { LayerContext } from "~/lib/keyboard/use-page-keys.ts";

interface LayerProps extends ComponentProps<typeof Primitive.Content> {
  open: boolean;
  /** Told `false` by a close button, Escape and a press beside the layer. */
  onOpenChange: (open: boolean) => void;
}

/** What lies above the page until it is closed. The focus then goes back to where it was before. */
export const Layer = ({ open, onOpenChange, ...content }: LayerProps) => (
  <Primitive.Root open={open} onOpenChange={onOpenChange}>
    <Primitive.Portal>
      <Primitive.Overlay className="scrim" />
      <Content isOpen={open} {...content} />
    </Primitive.Portal>
  </Primitive.Root>
);

export const CloseButton = ({ className }: { className?: string }) => (
  <Primitive.Close aria-label="Close" className={clsx("icon-button", className)}>
    <X size={20} />
  </Primitive.Close>
);

/** Mounted only while the layer is open, so its first render still finds the focus where it was. */
function Content({
  isOpen,
  children,
  ...props
}: ComponentProps<typeof Primitive.Content> & { isOpen: boolean }) {
  // What closes a layer often ends what it shows as well; that stays to be seen until the layer has gone.
  const shown = useRef(children);
  if (isOpen) shown.current = children;
  const [opener] = useState(() => withSurroundings(focusedControl()));
  const id = useId();
  const [screen] = useState(() => document.querySelector("main"));
  const returnFocus = (closing: Event) => {
    closing.preventDefault();
    // What was chosen here has led to another screen, while the rail with its button has stayed.
    if (screen?.isConnected === false) return focusScreen();
    // The control may have gone with what the student has just removed: then to the list it stood in.
    const place = opener.find(({ isConnected }) => isConnected);
    if (place && place !== opener[0]) place.tabIndex = -1;
    place?.focus({ preventScroll: true });
  };
  return (
    <Primitive.Content
      id={id}
      inert={!isOpen}
      onOpenAutoFocus={focusExpected}
      onCloseAutoFocus={returnFocus}
      {...props}
    >
      <LayerContext value={id}>{shown.current}</LayerContext>
    </Primitive.Content>
  );
}

/** A sheet underneath has taken the focus back from the button with `autoFocus`, as this layer did not stand yet. */
function focusExpected(opening: Event) {
  const expected = (opening.target as HTMLElement).querySelector<HTMLElement>("[data-autofocus]");
  if (!expected) return;
  opening.preventDefault();
  expected.focus();
}

/** The entry of a menu is gone by the time the layer closes, but not the button that opened the menu. */
function focusedControl() {
  const focused = document.activeElement as HTMLElement | null;
  const menu = focused?.closest("[role=menu]");
  return menu ? document.getElementById(menu.getAttribute("aria-labelledby") ?? "") : focused;
}

/** Nothing that a screen stands in: it outlives the screen, and nobody would know where they are. */
function withSurroundings(control: HTMLElement | null) {
  const elements: HTMLElement[] = [];
  for (let element = control; element && !element.querySelector("main"); element = element.parentElement)
    elements.push(element);
  return elements;
}
