import { Plus, X } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { Field, Input } from "~/components/field.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { MAX_OPTIONS, MIN_OPTIONS } from "~/lib/circle/draft.ts";

interface PollOptionsProps {
  options: string[];
  onChange: (options: string[]) => void;
}

export const PollOptions = ({ options, onChange }: PollOptionsProps) => (
  <fieldset aria-label="Options" className="grid min-w-0 justify-items-start gap-3.5">
    <Each of={options}>
      {(option, place) => (
        <div className="flex w-full items-end gap-2">
          <Field label={`Option ${place + 1}`} className="flex-1">
            <Input
              placeholder={`Option ${place + 1}`}
              maxLength={80}
              autoComplete="off"
              value={option}
              onChange={(event) => onChange(options.with(place, event.target.value))}
            />
          </Field>
          {options.length > MIN_OPTIONS && (
            <IconButton
              icon={X}
              label={`Remove option ${place + 1}`}
              data-acts-on={options.length}
              onClick={() => onChange(options.toSpliced(place, 1))}
            />
          )}
        </div>
      )}
    </Each>
    {options.length < MAX_OPTIONS && (
      <Action compact kind="secondary" onClick={() => onChange([...options, ""])}>
        <Plus /> Add an option
      </Action>
    )}
  </fieldset>
);
