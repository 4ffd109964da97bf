import { useSearchParams } from "react-router";
import { findExplainer } from "~/lib/explainer/find-explainer.ts";
import { useWholeWindow } from "~/lib/navigation/use-whole-window.ts";
import { useVisitQuery } from "~/lib/use-visit-query.ts";
import { ExplainerPlayer } from "./explainer-player.tsx";
import { Presenter } from "./presenter.tsx";
import "./stage.css";

export function ExplainerScreen() {
  const [query] = useSearchParams();
  const [id, subject] = [query.get("id"), query.get("subject")];
  const { data: found } = useVisitQuery([id, subject], () => findExplainer(id, subject));
  useWholeWindow();

  if (!found) {
    return (
      <main role="status" className="stage-wait h-screen">
        <Presenter pose="thinking" />
        Loading explainer…
      </main>
    );
  }
  const { explainer, isStandIn } = found;
  return (
    <ExplainerPlayer
      explainer={explainer}
      notice={isStandIn && `A sample explainer${subject ? ` — nothing published for ${subject} yet` : ""}`}
    />
  );
}
