import type { KindName } from "../../../../../core/learn/learn-types.ts";
import { publish } from "../../../../../core/publish.ts";
import type { Component } from "./_lc-util.ts";
import { BlurRevealItem } from "./BlurRevealItem.ts";
import { ChainSolverItem } from "./ChainSolverItem.ts";
import { DefinitionCard } from "./DefinitionCard.ts";
import { FactMythItem } from "./FactMythItem.ts";
import { FillBlankItem } from "./FillBlankItem.ts";
import { HookCard } from "./HookCard.ts";
import { MatrixMatchItem } from "./MatrixMatchItem.ts";
import { MultipleChoiceItem } from "./MultipleChoiceItem.ts";
import { NumericInputItem } from "./NumericInputItem.ts";
import { OddOneOutItem } from "./OddOneOutItem.ts";
import { SequenceSorterItem } from "./SequenceSorterItem.ts";

/** Components by kind of lesson item. The player skips items of other kinds, unless another script adds them here. */
export const LessonComponents: Partial<Record<KindName, Component>> = {
  Overview: HookCard,
  Definition: DefinitionCard,
  FillBlank: FillBlankItem,
  Matrix: MatrixMatchItem,
  MCQ: MultipleChoiceItem,
  BlurReveal: BlurRevealItem,
  Chain: ChainSolverItem,
  OddOneOut: OddOneOutItem,
  FactMyth: FactMythItem,
  Sequence: SequenceSorterItem,
  Numeric: NumericInputItem,
};
publish({ LessonComponents });
