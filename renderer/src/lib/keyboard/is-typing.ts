/** Whether a press writes something, so that no key of the page may take it. */
export const isTyping = ({ target }: Event) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches(TYPED_INTO));

const TYPED_INTO = "textarea, select, input:not([type=radio], [type=checkbox])";
