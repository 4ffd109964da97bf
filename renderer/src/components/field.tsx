import clsx from "clsx";
import { Search } from "lucide-react";
import { Slot } from "radix-ui";
import {
  type ComponentProps,
  type FormEvent,
  type ReactElement,
  type ReactNode,
  useId,
  useState,
} from "react";

interface FieldProps {
  label: ReactNode;
  /** A hint below the control. */
  note?: ReactNode;
  /** The error message, which replaces the note. */
  error?: ReactNode;
  className?: string;
  /** The control: an `Input`, `TextArea` or `Select`. */
  children: ReactElement;
}

/**
 * A control with its label and a note. If the form can't be submitted because of this control, its error replaces the
 * note.
 */
export function Field({ label, note, error: given, className, children }: FieldProps) {
  const id = useId();
  const [mistake, setMistake] = useState("");
  const error = mistake || given;
  const remark = error || note;

  /**
   * Shows the browser's validation message below the control instead of in a bubble that disappears after a few
   * seconds.
   */
  function sayMistake(event: FormEvent<HTMLElement>) {
    event.preventDefault();
    const control = event.target as HTMLInputElement;
    setMistake(mistakeIn(control, String(label).toLowerCase()));
    const controls = [...(control.form?.elements ?? [])] as HTMLInputElement[];
    if (control === controls.find(({ validity }) => validity?.valid === false)) control.focus();
  }
  return (
    <div
      ref={error ? bringIntoSight : undefined}
      className={clsx("grid scroll-my-4.5 content-start gap-1.5", className)}
      onInvalidCapture={sayMistake}
      onInput={() => setMistake("")}
    >
      <label htmlFor={id} className="label">
        {label}
      </label>
      <Slot.Root
        id={id}
        aria-invalid={error ? true : undefined}
        aria-describedby={remark ? `${id}-remark` : undefined}
      >
        {children}
      </Slot.Root>
      {remark && (
        <p
          id={`${id}-remark`}
          role={error ? "alert" : undefined}
          className={clsx("note", error && "text-destructive")}
        >
          {remark}
        </p>
      )}
    </div>
  );
}

function mistakeIn({ validity, minLength, validationMessage }: HTMLInputElement, name: string) {
  if (validity.valueMissing || validity.patternMismatch) return `Enter your ${name}.`;
  if (validity.typeMismatch) return `That is no ${name} yet. It looks like amara@example.com.`;
  return validity.tooShort ? `Use at least ${minLength} characters.` : validationMessage;
}

/** A label for several controls, or for a control that is a group itself, such as `Chips`. */
export const FieldGroup = ({ label, children }: { label: string; children: ReactNode }) => (
  <fieldset className="grid min-w-0 gap-2">
    <legend className="label mb-2">{label}</legend>
    {children}
  </fieldset>
);

export const Input = ({ className, ...props }: ComponentProps<"input">) => (
  <input className={clsx("input", className)} {...props} />
);

/**
 * A date input that shows the day first. Browsers read the order from `lang` when they create the field, so the
 * attribute must be set on the input itself. `max` limits the year to four digits.
 */
export const DateInput = (props: Omit<ComponentProps<"input">, "type" | "max">) => (
  <Input type="date" lang={document.documentElement.lang} max="9999-12-31" {...props} />
);

/** Grows with its text. */
export const TextArea = ({ className, ...props }: ComponentProps<"textarea">) => (
  <textarea className={clsx("input", className)} {...props} />
);

interface SearchInputProps {
  label: string;
  placeholder: string;
  value: string;
  onChange: (text: string) => void;
  autoFocus?: boolean;
  className?: string;
}

/** As high as a `Select` beside it. */
export const SearchInput = ({ label, onChange, className, ...props }: SearchInputProps) => (
  <span className={clsx("relative block", className)}>
    <Search size={18} className="absolute inset-y-0 left-4 my-auto text-muted-foreground" />
    <Input
      type="search"
      aria-label={label}
      className="min-h-11 pl-11"
      onChange={(event) => onChange(event.target.value)}
      {...props}
    />
  </span>
);

/** The error of a whole form. Scrolls into view and is announced to screen readers when it appears. */
export const FormError = ({ children }: { children?: ReactNode }) =>
  children && (
    <p ref={bringIntoSight} role="alert" className="scroll-my-4.5 text-destructive">
      {children}
    </p>
  );

const bringIntoSight = (element: Element | null) => element?.scrollIntoView({ block: "nearest" });
