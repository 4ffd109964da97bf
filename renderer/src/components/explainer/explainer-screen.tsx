import { useSearchParams } from "react-router";
import { useExplainer } from "~/lib/explainer/use-explainer.ts";
import { useWholeWindow } from "~/lib/navigation/use-whole-window.ts";
import { ExplainerPlayer } from "./explainer-player.tsx";
import { Presenter } from "./presenter.tsx";
import "./stage.css";

export function ExplainerScreen() {
  const [query] = useSearchParams();
  const subject = query.get("subject");
  const found = useExplainer(query.get("id"), subject);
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
