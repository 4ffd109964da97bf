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
  /** A quiet line under the control. */
  note?: ReactNode;
  /** What is wrong and how to put it right; takes the note's place. */
  error?: ReactNode;
  className?: string;
  /** The control: an `Input`, `TextArea` or `Select`. */
  children: ReactElement;
}

/** A labelled control with what there is to say about it, also when the form can't be sent without it. */
export function Field({ label, note, error: given, className, children }: FieldProps) {
  const id = useId();
  const [mistake, setMistake] = useState("");
  const error = mistake || given;
  const remark = error || note;

  /** Takes the place of the browser's own bubble, which is gone before a slow reader has read it. */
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

/** Controls that answer one question together, or one that is a group itself, such as `Chips`. */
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
 * A day, written day first: the browser's own order is mostly the American one. The field chooses its order
 * before it stands in the page, so the page's language must be said here again. The last day keeps the year
 * at four digits.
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

/** As high as the selects that it stands beside. */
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

/** Why a whole form was not taken, in sight and read out as soon as it stands there. */
export const FormError = ({ children }: { children?: ReactNode }) =>
  children && (
    <p ref={bringIntoSight} role="alert" className="scroll-my-4.5 text-destructive">
      {children}
    </p>
  );

const bringIntoSight = (element: Element | null) => element?.scrollIntoView({ block: "nearest" });
