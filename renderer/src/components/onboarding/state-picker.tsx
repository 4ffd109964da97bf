import { Check, ChevronDown, MapPin } from "lucide-react";
import { type ComponentProps, useState } from "react";
import { CommandInput, CommandItem, CommandList, CommandResults } from "~/components/command-list.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { NIGERIAN_STATES } from "~/lib/onboarding/nigerian-states.ts";

interface StatePickerProps extends Omit<ComponentProps<"button">, "value" | "onChange"> {
  /** Empty if none is chosen. */
  value: string;
  onChange: (state: string) => void;
}

/** A searchable list of Nigerian states. */
export function StatePicker({ value, onChange, ...props }: StatePickerProps) {
  const [isOpen, setIsOpen] = useState(false);

  function choose(state: string) {
    onChange(state);
    setIsOpen(false);
  }
  return (
    <>
      <button
        type="button"
        aria-haspopup="dialog"
        // A label replaces the button's own text for screen readers, so the value is given as the description.
        aria-description={value}
        className="input flex items-center justify-between text-left"
        onClick={() => setIsOpen(true)}
        {...props}
      >
        {value || <span className="text-muted-foreground">Select your state</span>}
        <ChevronDown size={18} className="text-muted-foreground" />
      </button>
      <Dialog open={isOpen} onOpenChange={setIsOpen} title="Select State">
        <CommandList label="States">
          <CommandInput autoFocus placeholder="Search states…" />
          <CommandResults empty="No states found.">
            {NIGERIAN_STATES.map((state) => (
              <CommandItem
                key={state}
                value={state}
                icon={state === value ? Check : MapPin}
                className={state === value ? "menu-item font-semibold" : "menu-item"}
                onSelect={() => choose(state)}
              >
                {state}
              </CommandItem>
            ))}
          </CommandResults>
        </CommandList>
      </Dialog>
    </>
  );
}
