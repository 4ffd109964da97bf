import { expect, test } from "vitest";
import { cutOut, type PictureSize, pictureFrom } from "./picture.ts";

test.each<[string, PictureSize, [number, number], object, object]>([
  [
    "a portrait is the square in the middle",
    { square: 256 },
    [400, 300],
    { x: 50, y: 0, width: 300, height: 300 },
    { width: 256, height: 256 },
  ],
  [
    "a photo stays whole and becomes smaller",
    { longestSide: 1600 },
    [3000, 4000],
    { x: 0, y: 0, width: 3000, height: 4000 },
    { width: 1200, height: 1600 },
  ],
  [
    "a small screenshot stays as it is",
    { longestSide: 1600 },
    [640, 480],
    { x: 0, y: 0, width: 640, height: 480 },
    { width: 640, height: 480 },
  ],
])("%s", (_behaviour, size, [width, height], from, to) => {
  expect(cutOut({ width, height }, size)).toEqual({ from, to });
});

test("SVG files and files that aren't pictures are refused with different messages", async () => {
  const of = (type: string) => pictureFrom(new File(["no picture"], "me", { type }), { square: 256 });
  globalThis.createImageBitmap ??= async () => {
    throw new Error("The source image could not be decoded.");
  };
  await expect(of("image/svg+xml")).rejects.toThrow("Choose a JPEG, PNG or WebP picture.");
  await expect(of("image/PNG")).rejects.toThrow("That file could not be read as a picture.");
});
