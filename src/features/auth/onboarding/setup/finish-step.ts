import { messageOf } from "#common/failure.ts";
import { outcomeOf, type Report } from "~/lib/onboarding/install-all.ts";
import { el, fill } from "../../../../core/element.ts";
import { openPage } from "../../../../core/open-page.ts";
import { ring } from "../../../../shared/components/ui/ring.ts";
import { taskHeading } from "../../start-frame.ts";

/** `work` resolves to the names of the subjects that could not be installed. */
export function finishStep(work: (onProgress: Report) => Promise<string[]>) {
  const progress = el("div");
  const status = el("p", { role: "status" }, "Preparing...");
  const button = el("button", { className: "action primary", disabled: true }, "Go to Dashboard");

  async function startDownload() {
    button.disabled = true;
    try {
      const missing = await work(showProgress);
      showProgress(100, outcomeOf(missing));
      offer("Enter Dashboard", () => openPage("home"));
    } catch (failure) {
      showProgress(0, `Setup failed: ${messageOf(failure)}`);
      offer("Retry", startDownload);
    }
    button.classList.toggle("again", button.textContent === "Retry");
  }
  function offer(label: string, onPress: () => void) {
    button.textContent = label;
    button.onclick = onPress;
    button.disabled = false;
    button.focus();
  }
  function showProgress(percent: number, text: string) {
    fill(progress, ring(176, percent / 100, el("b", { className: "figure" }, `${Math.floor(percent)}%`)));
    status.textContent = text;
  }
  showProgress(0, "Preparing...");
  const element = el(
    "div",
    { className: "finish" },
    taskHeading("Setting up Profile...", "Downloading resources and preparing your space."),
    progress,
    status,
    button,
  );
  return { element, startDownload };
}
