import { stored } from "~/lib/storage/stored.ts";
import { addressOf } from "../../../../core/address.ts";
import type { Practical } from "../../../../core/data/practicals/practical.ts";
import { PracticalsData } from "../../../../core/data/practicals/practicals-data.ts";
import { el, icon, show } from "../../../../core/element.ts";
import { emptyState, pageTop } from "../page-top.ts";

const subject = new URLSearchParams(location.search).get("subject") ?? "";
const practicals = PracticalsData.getPracticalsForSubject(subject);

show(
  el(
    "main",
    { className: "page" },
    pageTop(
      "Practicals",
      subject
        ? `Virtual lab simulations for ${subject} — WAEC/NECO practical exams.`
        : "Virtual lab simulations for WAEC/NECO practical exams.",
    ),
    practicals.length > 0
      ? el("div", { className: "rows section" }, practicals.map(practicalRow))
      : emptyState(
          "No practicals yet",
          `Virtual practicals for ${subject || "this subject"} haven't been authored yet — check back soon.`,
        ),
  ),
);
// The browser may restore this page from its cache when the student returns, with the old score.
addEventListener("pageshow", (event) => event.persisted && location.reload());

function practicalRow({ id, title, topic, durationMins, examBodies }: Practical) {
  const best = stored.practicalResult(id).read();
  return el(
    "a",
    { href: addressOf("practicalPlayer", { id }) },
    el("span", { className: best ? "lozenge right" : "lozenge" }, icon(best ? "check" : "thermometer")),
    el(
      "span",
      { className: "grow" },
      el("b", { className: "lead" }, title),
      el("br"),
      el("span", { className: "note" }, `${topic} · ${durationMins} min · ${examBodies.join("/")}`),
    ),
    best && el("span", { className: "label" }, `Best score: ${Math.round(100 * best.score)}%`),
    icon("chevron-right", "quiet"),
  );
}
