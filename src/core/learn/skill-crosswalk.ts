import { publish } from "../publish.ts";

/** Maps the skill ids of the built-in lessons to those of the question bank. */
const table: Record<string, string> = {
  "bio.cell.structure": "9f4d91318e961ed0",
  "bio.cell.division": "9f4d91318e961ed0",
  "bio.ecology.ecosystems": "638f703e23e2bdff",
  "bio.ecology.photosynthesis": "a5bea4af814041b3",
  "bio.evolution.natural-selection": "1aca6e1c22f687c4",
  "bio.genetics.fundamentals": "a85834bf6724ec26",
  "bio.genetics.alleles": "a85834bf6724ec26",
  "bio.genetics.monohybrid-cross": "a85834bf6724ec26",
  "bio.genetics.dihybrid": "e8805deab820466c",
  "chem.periodicity.groups-periods": "c7e9dd2b4a489ee8",
  "chem.periodicity.trends-atomic-radius": "c7e9dd2b4a489ee8",
  "eng.comprehension.main-idea": "d278dc49847153f7",
  "eng.comprehension.inference": "d278dc49847153f7",
  "math.algebra.factorisation": "a07f78e87ced6cec",
  "math.algebra.quadratic-formula": "d651a9f0fb6d1dd4",
  "phy.mechanics.newtons-first-law": "d6213d49bd35ad85",
  "phy.mechanics.newtons-second-law": "d6213d49bd35ad85",
};

/** Lets answers in lessons and answers to examination questions count towards the same skills. */
export const SkillCrosswalk = {
  table,
  /** Returns the question bank's id for a skill. An id of the question bank is returned unchanged. */
  map: (id: string) => (Object.hasOwn(table, id) ? (table[id] as string) : id),
};
publish({ SkillCrosswalk });
