import { getByRole } from "@testing-library/dom";
import { expect, test } from "vitest";

test("the latest fifty reports are kept, and an empty one isn't saved", async () => {
  const before = Array.from({ length: 50 }, (_, place) => ({ description: String(place) }));
  localStorage.setItem("vazuzevu_error_reports", JSON.stringify(before));
  await import("./404.ts");
  const kept = () => JSON.parse(localStorage.getItem("vazuzevu_error_reports") ?? "[]");
  const press = (name: string) => getByRole(document.body, "button", { name }).click();

  press("Report This");
  const field = getByRole(document.body, "textbox") as HTMLTextAreaElement;
  field.value = "  \n";
  press("Send Report");
  expect(kept()).toEqual(before);
  field.value = " Clicked on Plan ";
  press("Send Report");
  expect(kept()).toHaveLength(50);
  expect(kept()[0]).toMatchObject({ description: "Clicked on Plan", platform: "desktop" });
  expect(kept()[49].description).toBe("48");
});
