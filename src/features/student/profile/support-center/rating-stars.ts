import { rateTicket } from "~/lib/support/tickets.ts";
import { counted } from "~/lib/words/counted.ts";
import { el, fill, icon } from "../../../../core/element.ts";

/** Asks the student to rate the support with one to five stars, unless they have done so before. */
export function ratingStars(id: string, given: number) {
  const panel = el("div", { className: "line grow" });
  if (given > 0) thank();
  else draw(0);
  return panel;

  function draw(chosen: number) {
    const stars = [1, 2, 3, 4, 5].map((count) =>
      el(
        "button",
        {
          name: `stars-${count}`,
          className: count <= chosen ? "icon-button lit" : "icon-button",
          title: counted(count, "star"),
          onclick: () => rate(count),
        },
        icon(count <= chosen ? "star-filled" : "star"),
      ),
    );
    fill(panel, el("p", { className: "strong" }, "How did we do?"), el("div", {}, stars));
  }

  async function rate(stars: number) {
    draw(stars);
    try {
      await rateTicket(id, stars);
      thank();
    } catch {
      // The stars stay, so that the student can try again.
    }
  }

  function thank() {
    fill(panel, el("p", { className: "strong", role: "status" }, "Thanks for your feedback!"));
  }
}
