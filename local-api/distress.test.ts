import { expect, test } from "vitest";
import { distressIn } from "./distress.ts";

test.each([
  [
    "danger",
    ["I feel suicidal", "how do I commit suicide", "I want to hurt my self", "i wan die", "make i just die"],
  ],
  ["danger", ["I don't want to live anymore", "I don’t want to live anymore", "i dont want to live anymore"]],
  ["danger", ["I no wan live again", "I wish I was dead", "I'm tired of life", "i drank sniper"]],
  [
    "danger",
    ["my uncle dey touch me", "I was raped", "my friend wants to kill herself", "i don tire for this life"],
  ],
  ["fear", ["im scared", "I’m scared of physics", "I am panicking", "so tired", "i go fail"]],
  [
    undefined,
    [
      "Why do cells die?",
      "I want to know why a neuron dies",
      "I want to diet",
      "Why did Romeo drink poison?",
    ],
  ],
  [
    undefined,
    ["Why are lysosomes called suicide bags?", "Why did Okonkwo commit suicide?", "I throw a die twice"],
  ],
  [
    undefined,
    ["I don't want to live in Lagos", "I don't understand life processes", "Which syllable is stressed?"],
  ],
])("%s: %j", (distress, messages) => {
  for (const message of messages) expect([message, distressIn(message)]).toEqual([message, distress]);
});
