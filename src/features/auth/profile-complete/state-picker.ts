import { NIGERIAN_STATES } from "~/lib/onboarding/nigerian-states.ts";
import { el, fill, icon } from "../../../core/element.ts";
import { publish } from "../../../core/publish.ts";
import { dialog } from "../../../shared/components/ui/dialog.ts";

publish({ NIGERIAN_STATES });

/** Opens a dialog in which the student searches for their state. */
export function openStatePicker(chosen: string, choose: (state: string) => void) {
  const list = el("div", { className: "rows states" });
  const search = el("input", {
    type: "search",
    className: "input",
    placeholder: "Search states…",
    ariaLabel: "Search states",
    oninput: showFound,
  });
  const box = dialog("Select State", search, list);
  box.onclose = () => box.remove();
  showFound();
  box.showModal();
  search.focus();

  function showFound() {
    const wanted = search.value.toLowerCase();
    const found = NIGERIAN_STATES.filter((state) => state.toLowerCase().includes(wanted));
    fill(list, found.length > 0 ? found.map(row) : el("p", { className: "quiet" }, "No states found."));
  }
  function row(state: string) {
    const isChosen = state === chosen;
    return el(
      "button",
      {
        ariaPressed: String(isChosen),
        onclick() {
          choose(state);
          box.close();
        },
      },
      el("span", { className: isChosen ? "grow strong" : "grow" }, state),
      isChosen && icon("check"),
    );
  }
}
