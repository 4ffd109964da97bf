import { act, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { useVisitQuery } from "./use-visit-query.ts";

let dealt = 0;

function Run() {
  const { data, refetch } = useVisitQuery([], async () => `Deal ${++dealt}`);
  return (
    <button type="button" onClick={() => void refetch()}>
      {data}
    </button>
  );
}

test("a lesson or test stays as it is when a subject's download ends, and can still be loaded again", async () => {
  const { client } = renderPage(<Run />);
  await screen.findByText("Deal 1");
  await act(() => client.invalidateQueries());
  await userEvent.click(screen.getByText("Deal 1"));
  expect(await screen.findByText("Deal 2")).toBeVisible();
});
