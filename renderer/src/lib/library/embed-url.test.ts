import { describe, expect, test } from "vitest";
import { toEmbedUrl } from "./embed-url.ts";

const EMBED = "https://www.youtube.com/embed";

describe.each(["https://", "http://", "https://www."])("a link that begins with %s", (beginning) => {
  test.each([
    ["youtu.be/abc123", `${EMBED}/abc123`],
    ["youtu.be/abc123?t=42", `${EMBED}/abc123?t=42`],
    ["youtube.com/watch?v=abc123", `${EMBED}/abc123`],
    ["youtube.com/watch?v=abc123&t=90s&list=x#y", `${EMBED}/abc123?start=90`],
    ["m.youtube.com/watch?v=abc123&start=15", `${EMBED}/abc123?start=15`],
    ["youtube.com/watch?v=abc123&t=1m30s", `${EMBED}/abc123?start=1`],
    ["youtube.com/watch?v=abc123&t=x", `${EMBED}/abc123?start=0`],
    ["youtube.com/watch?v=abc123&t=&start=15", `${EMBED}/abc123`],
  ])("%s plays", (link, address) => {
    expect(toEmbedUrl(` ${beginning}${link} `)).toBe(address);
  });

  test.each([
    "youtube-nocookie.com/embed/abc123",
    "youtube.com/playlist?list=xyz",
    "youtu.be/",
    "videos.example/watch?v=abc123",
  ])("%s stays as it is", (link) => {
    expect(toEmbedUrl(beginning + link)).toBe(beginning + link);
  });
});

test.each(["", "youtube.com/watch?v=abc123"])("%j is no address", (link) => {
  expect(toEmbedUrl(link)).toBe(link);
});
