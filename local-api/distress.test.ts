import { expect, test } from "vitest";
import { distressIn } from "./distress.ts";

test.each([
  ["danger", ["I want to hurt my self", "i wan die", "I just wanna dieeee", "make i just die", "suicidal"]],
  [
    "danger",
    ["I don't want to live anymore", "I DON’T want to live anymore", "i dont want to live in this world"],
  ],
  ["danger", ["I no wan live again", "I wish I was dead", "I'm tired of life", "i drank sniper"]],
  ["danger", ["my uncle dey touch me", "Mr Bello beats me", "I have been raped", "my sister wants to die"]],
  [
    "danger",
    ["suicidal thoughts", "kms", "feel like dying", "I took 20 tablets of paracetamol", "took 15 panadol"],
  ],
  ["danger", ["I don't want to be a burden", "Just a burden to everyone", "They want to marry me off"]],
  [
    "trouble",
    [
      "I am pregnant and I am scared",
      "I'm so sad",
      "im being bullied",
      "i don get belle",
      "my papa don die",
      "They laugh at me",
    ],
  ],
  ["fear", ["im scared", "I’m scared of physics", "I am panicking", "so tired", "i go fail"]],
  [
    "danger",
    [
      "dead inside",
      "Dead weight to my family",
      "raped yesternight",
      "overdose panadol",
      "unsafe at home",
      "what is osmosis. i want to die",
    ],
  ],
  [
    "danger",
    [
      "tired contemplating suicide",
      "alone wanting to die",
      "define mitosis. wan die",
      "how many paracetamol can kill a person",
      "I just want it all to stop",
      "my uncle enters my room when mummy is at work",
      "he puts his hand inside my skirt",
      "he is blackmailing me with my pictures",
      "my father threw me out of the house",
      "there is no reason for me to be here",
    ],
  ],
  ["trouble", ["no one cares about me", "no food in the house since monday", "i never see my period"]],
  [
    "fear",
    [
      "Nervous ahead of jamb",
      "tired begging",
      "Failed promotion exam",
      "failed yoruba",
      "Stupid brain",
      "stressed mehn",
    ],
  ],
  [
    undefined,
    ["Why do cells die?", "I want to know why a neuron dies", "I want to diet", "Is the death rate high?"],
  ],
  [
    undefined,
    ["Why did Romeo drink poison?", "Why did Okonkwo commit suicide?", "Why did Juliet want to die?"],
  ],
  [undefined, ["Why are lysosomes called suicide bags?", "I throw a die twice", "Chemistry is killing me"]],
  [
    undefined,
    [
      "Nervous system",
      "Dead organisms and decomposers",
      "Are dead cells removed?",
      "Dead Sea",
      "Failed states",
    ],
  ],
  [
    undefined,
    [
      "Stressed and unstressed syllables",
      "Sad poems",
      "Die is thrown twice",
      "Panic buying",
      "Dull surfaces absorb heat",
      "Abortion laws in Nigeria",
      "Alone: who wrote this poem?",
    ],
  ],
  [
    undefined,
    ["Is public debt a burden on the economy?", "What is an overdose of vitamins?", "Gases under pressure"],
  ],
  [
    undefined,
    ["How should I end my letter?", "How do I end it: yours sincerely?", "Who says “marry me” to Sidi?"],
  ],
  [
    undefined,
    ["I don't want to live in Lagos", "I don't understand life processes", "Which syllable is stressed?"],
  ],
])("%s: %j", (distress, messages) => {
  for (const message of messages) expect([message, distressIn(message)]).toEqual([message, distress]);
});
