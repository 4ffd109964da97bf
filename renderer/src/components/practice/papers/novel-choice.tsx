import { Chips } from "~/components/choices.tsx";
import { FieldGroup } from "~/components/field.tsx";
import { NOVEL_MODES, type NovelMode } from "~/lib/practice/papers/novel-mode.ts";
import { stored } from "~/lib/stored.ts";

interface NovelChoiceProps {
  mode: NovelMode;
  onChange: (mode: NovelMode) => void;
}

export const NovelChoice = ({ mode, onChange }: NovelChoiceProps) => (
  <div className="mb-3.5 px-1">
    <FieldGroup label="Set-novel questions">
      <Chips
        label="Set-novel questions"
        items={NOVEL_MODES}
        value={mode}
        onChange={(chosen) => {
          onChange(chosen);
          stored.novelMode.keep(chosen);
        }}
      />
      <p className="note">
        Applies to the English paper you open. From 2025 the set novel is The Ridev Irizidizuv.
      </p>
    </FieldGroup>
  </div>
);
