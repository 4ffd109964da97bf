import clsx from "clsx";
import { X } from "lucide-react";
import { Dialog as Primitive } from "radix-ui";
import { type ComponentProps, useId, useRef, useState } from "react";
import { focusScreen } from "~/lib/keyboard/screen-focus.ts";
import { LayerContext } from "~/lib/keyboard/use-page-keys.ts";

interface LayerProps extends ComponentProps<typeof Primitive.Content> {
  open: boolean;
  /** Called with `false` by a close button, Escape and a press outside the layer. */
  onOpenChange: (open: boolean) => void;
}

/** The base of dialogs and sheets. When the layer closes, the focus returns to where it was before. */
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

/** Mounted only while the layer is open, so that the first render can read which control has the focus. */
function Content({
  isOpen,
  children,
  ...props
}: ComponentProps<typeof Primitive.Content> & { isOpen: boolean }) {
  // Closing often also clears the content, so the last content stays rendered until the closing animation ends.
  const shown = useRef(children);
  if (isOpen) shown.current = children;
  const [opener] = useState(() => withSurroundings(focusedControl()));
  const id = useId();
  const [screen] = useState(() => document.querySelector("main"));
  const returnFocus = (closing: Event) => {
    closing.preventDefault();
    // The action has opened another screen, although the button that opened the layer still exists in the rail.
    if (screen?.isConnected === false) return focusScreen();
    // The student may have deleted the item with that control. Then the focus moves to the surrounding list.
    const place = opener.find(({ isConnected }) => isConnected);
    if (place && place !== opener[0]) place.tabIndex = -1;
    if (place) place.focus({ preventScroll: true });
    // The layer opened by itself, for example because of the page's address.
    else focusScreen();
  };
  return (
    <Primitive.Content
      id={id}
      inert={!isOpen}
      onOpenAutoFocus={focusExpected}
      onCloseAutoFocus={returnFocus}
      onInteractOutside={stayForMessage}
      {...props}
    >
      <LayerContext value={id}>{shown.current}</LayerContext>
    </Primitive.Content>
  );
}

/**
 * Focuses the button with `autoFocus` again when the dialog opens, because a sheet behind it has taken the focus back.
 */
function focusExpected(opening: Event) {
  const expected = (opening.target as HTMLElement).querySelector<HTMLElement>("[data-autofocus]");
  if (!expected) return;
  opening.preventDefault();
  expected.focus();
}

/** Messages lie above the layer, so a press on one isn't a press outside the layer. */
function stayForMessage(press: Event) {
  if ((press.target as HTMLElement).closest(".toast")) press.preventDefault();
}

/**
 * Returns the focused control. For a menu entry, which disappears with its menu, returns the button that opened the
 * menu.
 */
function focusedControl() {
  const focused = document.activeElement as HTMLElement | null;
  const menu = focused?.closest("[role=menu]");
  return menu ? document.getElementById(menu.getAttribute("aria-labelledby") ?? "") : focused;
}

/**
 * Returns the control and its parents up to the screen. Elements around the screen don't count, because they would
 * give no hint of the student's position.
 */
function withSurroundings(control: HTMLElement | null) {
  const elements: HTMLElement[] = [];
  const isAroundScreen = (element: HTMLElement) =>
    element === document.body || element.querySelector("main") !== null;
  for (let element = control; element && !isAroundScreen(element); element = element.parentElement)
    elements.push(element);
  return elements;
}
