import { fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { getReadingProgress, saveReadingProgress } from "./reading-progress.ts";
import { useReadingPosition } from "./use-reading-position.ts";

const onEnd = vi.fn();

function Note({ id }: { id: string }) {
  const { pane, onScroll, percent } = useReadingPosition(id, [], onEnd);
  return (
    <div ref={pane} onScroll={onScroll} role="document">
      {percent}%
    </div>
  );
}

beforeEach(() => {
  vi.useFakeTimers();
  onEnd.mockClear();
  // The text is three screens high.
  vi.spyOn(Element.prototype, "scrollHeight", "get").mockReturnValue(1500);
  vi.spyOn(Element.prototype, "clientHeight", "get").mockReturnValue(500);
});
afterEach(() => void vi.useRealTimers());

const scrollTo = (scrollTop: number) =>
  fireEvent.scroll(screen.getByRole("document"), { target: { scrollTop } });

test("a note opens where it was left, and keeps the place also when it is closed at once", () => {
  saveReadingProgress("cells", 60, 300);
  const { unmount } = render(<Note id="cells" />);
  expect(screen.getByText("60%")).toHaveProperty("scrollTop", 300);
  scrollTo(400);
  expect(getReadingProgress("cells")).toMatchObject({ offset: 300 });
  vi.advanceTimersByTime(600);
  expect(getReadingProgress("cells")).toMatchObject({ percent: 60, offset: 400 });
  scrollTo(700);
  unmount();
  expect(getReadingProgress("cells")).toMatchObject({ percent: 70, offset: 700 });
});

test("scrolling quickly to the end doesn't mark a note as read", () => {
  render(<Note id="cells" />);
  scrollTo(1000);
  vi.advanceTimersByTime(15_000);
  expect(onEnd).not.toHaveBeenCalled();
  for (const place of [990, 1000]) scrollTo(place);
  expect(onEnd).toHaveBeenCalledTimes(1);
});
