import { expect, test } from "vitest";
import { setupRequest } from "./setup-request.ts";

const asked = (query: string) => setupRequest(new URLSearchParams(query), ["English Language", "Physics"]);

test("other pages can ask for a mode, a subject or a topic", () => {
  expect(asked("mode=exam&subject=Physics")).toEqual({ mode: "exam", subject: "Physics", planTopic: null });
  expect(asked("mode=quiz&subject=Music")).toEqual({ mode: undefined, subject: undefined, planTopic: null });
  expect(asked("subject=Music&skill=m1&topic=Scales").planTopic).toEqual({
    ...{ subject: "Music", skillId: "m1", topic: "Scales" },
  });
});

test("a subject may come as a slug, or under an older name", () => {
  expect(asked("subject=english-language").subject).toBe("English Language");
  expect(asked("subject=Use of English&skill=e1").planTopic?.subject).toBe("English Language");
  expect(asked("subject=biology&skill=b1").planTopic?.subject).toBe("Biology");
});
