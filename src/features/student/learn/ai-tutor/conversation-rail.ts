/*
 * Lists the conversations beside the thread and passes the student's choices to the desk. It keeps
 * no copy of them: each drawing reads the desk's state, filters it by the search text and rebuilds
 * the rows. Typing in the search field redraws the list directly, while changes in the desk need a
 * call of `draw` from the page.
 */
import { listed } from "~/lib/tutor/conversations.ts";
import type { TutorDesk } from "~/lib/tutor/tutor-desk.ts";
import { el, fill, icon } from "../../../../core/element.ts";

/** The list of conversations, with search, pin and delete. `onNew` is called after a new one has been started. */
export function conversationRail(desk: TutorDesk, onNew: () => void) {
  const search = el("input", {
    type: "search",
    className: "input",
    placeholder: "Search chats...",
    ariaLabel: "Search chats",
    oninput: draw,
  });
  const list = el("ul", { ariaLabel: "Conversations" });

  function draw() {
    const { conversations, activeId } = desk.getState();
    // Trimmed, so that spaces alone search for nothing.
    const found = listed(conversations, search.value.trim());
    // Appears for a search without matches as well as for an empty list.
    if (found.length === 0) return fill(list, el("li", { className: "note" }, "No conversations found"));
    fill(
      list,
      found.map((conversation) => {
        // The handlers below keep this conversation as it was when drawn, so a changed one needs a
        // new drawing.
        const { id, title, pinned } = conversation;
        return el(
          "li",
          { className: id === activeId ? "conversation active" : "conversation" },
          el(
            "button",
            { name: id, title, ariaPressed: String(id === activeId), onclick: () => desk.choose(id) },
            title,
          ),
          el(
            "button",
            {
              name: `pin-${id}`,
              className: "icon-button",
              title: "Pin",
              ariaLabel: `Pin ${title}`,
              ariaPressed: String(pinned),
              onclick: () => desk.togglePin(conversation),
            },
            icon(pinned ? "pin-filled" : "pin"),
          ),
          el(
            "button",
            {
              className: "icon-button",
              title: "Delete",
              ariaLabel: `Delete ${title}`,
              onclick: () => desk.deleteConversation(id),
            },
            icon("trash-2"),
          ),
        );
      }),
    );
  }

  // The search field stays outside the list, so it keeps its text and focus while the rows are
  // replaced.
  const element = el(
    "aside",
    { className: "conversations" },
    el(
      "button",
      {
        className: "action",
        onclick() {
          // The desk switches first, so `onNew` already meets the new conversation.
          desk.newConversation();
          onNew();
        },
      },
      icon("plus"),
      "New Conversation",
    ),
    search,
    list,
  );
  return { element, draw };
}
