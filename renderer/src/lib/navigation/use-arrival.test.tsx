import { act, render, screen } from "@testing-library/react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { useArrival } from "./use-arrival.ts";

const Arrival = () => <output>{useArrival()}</output>;

test("a page restarts if it is opened again, but not if the student skips to its content", async () => {
  const router = createMemoryRouter([{ path: "*", element: <Arrival /> }]);
  render(<RouterProvider router={router} />);
  const arrivalAfter = async (address: string) => {
    await act(() => router.navigate(address));
    return screen.getByRole("status").textContent;
  };
  const first = await arrivalAfter("/notes?note=cells");
  expect(await arrivalAfter("/notes?note=cells#main-content")).toBe(first);
  expect(await arrivalAfter("/notes?note=cells")).not.toBe(first);
});
