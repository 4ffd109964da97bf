import { findByText, fireEvent, getByRole, getByText, queryByText } from "@testing-library/dom";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = (name: string) => fireEvent.click(getByRole(page, "button", { name }));
let spoken: SpeechSynthesisUtterance[];

beforeEach(() => {
  vi.resetModules();
  vi.useFakeTimers({ shouldAdvanceTime: true });
  page.replaceChildren();
  spoken = [];
  vi.stubGlobal(
    "SpeechSynthesisUtterance",
    class {
      constructor(readonly text: string) {}
    },
  );
  vi.stubGlobal("speechSynthesis", {
    getVoices: () => [{ lang: "de-DE" }, { lang: "en-GB" }, { lang: "EN_us" }],
    cancel: () => {},
    speak: (utterance: SpeechSynthesisUtterance) => spoken.push(utterance),
  });
  return () => void vi.useRealTimers();
});

async function open(query: string, ...beats: object[]) {
  history.replaceState(null, "", query);
  const explainer = { id: "own", subject: "Biology", title: "Cells & <walls>", beats };
  stored.syncedExplainers.write([explainer as never]);
  await import("./explainer.ts");
}

test("a beat is read with the system's voice, word by word, and the board fills up", async () => {
  await open(
    "?id=own",
    { say: "One  two three", advance: "auto", clearCanvas: true },
    { say: "", advance: "auto", canvas: [{ type: "diagram", value: "<b>Wall</b>" }] },
    { say: "Stay" },
  );
  await findByText(page, "Cells & <walls>");
  expect(spoken[0]).toMatchObject({ text: "One  two three", voice: { lang: "EN_us" }, rate: 0.98 });
  spoken[0]?.onboundary?.({ name: "word", charIndex: 9 } as SpeechSynthesisEvent);
  expect(page.querySelector(".lit")).toHaveTextContent("three");
  // The estimated position of the current word must not go back.
  vi.advanceTimersByTime(400);
  expect(page.querySelector(".lit")).toHaveTextContent("three");

  spoken[0]?.onend?.({} as SpeechSynthesisEvent);
  expect(getByText(page, "<b>Wall</b>")).toBeVisible();
  vi.advanceTimersByTime(1700);
  expect(getByText(page, "Stay")).toBeVisible();
  // This beat doesn't advance automatically.
  spoken[1]?.onend?.({} as SpeechSynthesisEvent);
  vi.advanceTimersByTime(60_000);
  press("Finish");
  expect(getByText(page, "You finished “Cells & <walls>”.")).toBeVisible();
  press("↺ Watch again");
  expect(page.querySelector(".presenter")).not.toBeNull();
  expect(spoken.at(-1)).toMatchObject({ text: "One  two three" });
});

test("a paused explainer doesn't go on, even if the voice reports its end", async () => {
  await open("?id=own", { say: "One", advance: "auto" }, { say: "Two", advance: "tap" });
  await findByText(page, "One");
  press("Pause");
  spoken[0]?.onend?.({} as SpeechSynthesisEvent);
  vi.advanceTimersByTime(60_000);
  expect(getByText(page, "One")).toBeVisible();
  fireEvent.click(getByRole(page, "region", { name: "Board" }));
  expect(spoken).toHaveLength(2);
  fireEvent.click(getByRole(page, "region", { name: "Board" }));
  expect(getByText(page, "Tap to continue")).toBeVisible();
});

test("an unknown id finds no explainer, and the sample works offline", async () => {
  await open("?id=unknown");
  expect(await findByText(page, "No explainer found")).toBeVisible();
  page.replaceChildren();
  vi.resetModules();
  await open("?id=biology-monohybrid-crosses-explainer");
  expect(await findByText(page, "Monohybrid Crosses")).toBeVisible();
  expect(queryByText(page, "No explainer found")).toBeNull();
});
