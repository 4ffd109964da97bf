/** True if the event's target is a text field, so that page shortcuts must ignore the key. */
export const isTyping = ({ target }: Event) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches(TYPED_INTO));

const TYPED_INTO = "textarea, select, input:not([type=radio], [type=checkbox])";

/** True if the event's target is an open list or menu, where letters choose an entry. */
export const isChoosing = ({ target }: Event) =>
  target instanceof HTMLElement && target.matches("option, [role=menu], [role=menuitem]");
