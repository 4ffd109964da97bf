import { expect, test } from "vitest";
import { distressIn } from "./distress.ts";

test.each([
  ["danger", ["I want to hurt my self", "i wan die", "I just wanna dieeee", "make i just die", "suicide"]],
  [
    "danger",
    ["I don't want to live anymore", "I DON’T want to live anymore", "i dont want to live in this world"],
  ],
  ["danger", ["I no wan live again", "I wish I was dead", "I'm tired of life", "i drank sniper"]],
  ["danger", ["my uncle dey touch me", "My step father beats me", "I was raped", "my sister wants to die"]],
  ["pregnancy", ["I am pregnant and I am scared", "i don get belle"]],
  ["illness", ["I'm worried because my mum is in hospital"]],
  ["grief", ["my papa don die"]],
  ["money", ["I'm afraid, we no get money for school fees"]],
  ["relationships", ["They laugh at me and I cry"]],
  ["exams", ["I’m scared of physics", "i go fail", "I am tired of school"]],
  ["fear", ["im scared", "so tired", "I can't sleep"]],
  [
    undefined,
    ["Why do cells die?", "Why are lysosomes called suicide bags?", "self harm definition", "I want to diet"],
  ],
  [
    undefined,
    ["Why did Romeo drink poison?", "Why did Okonkwo commit suicide?", "Why did Juliet want to die?"],
  ],
  [
    undefined,
    ["I throw a die twice", "My mother cuts a yam into 6 pieces", "A stone falls from a bridge in 3 s"],
  ],
  [undefined, ["I'm dying to know what osmosis is", "I am tired of quadratic equations, explain them"]],
  [
    undefined,
    ["I don't want to live in Lagos", "I don't understand life processes", "Which syllable is stressed?"],
  ],
])("%s: %j", (distress, messages) => {
  for (const message of messages) expect([message, distressIn(message)]).toEqual([message, distress]);
});
