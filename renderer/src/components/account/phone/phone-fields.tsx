import { Field, Input } from "~/components/field.tsx";
import type { PhoneCode } from "~/lib/account/use-phone-code.ts";

export const PhoneField = ({ phone }: { phone: PhoneCode }) => (
  <Field label="Phone number" error={phone.error}>
    <Input
      type="tel"
      autoComplete="tel"
      autoFocus
      placeholder="0803 123 4567"
      readOnly={phone.isBusy}
      value={phone.number}
      onChange={(event) => phone.typeNumber(event.target.value)}
    />
  </Field>
);

interface CodeFieldProps {
  phone: PhoneCode;
  label: string;
  placeholder: string;
}

/** Accepts pasted text with spaces or other characters and keeps the first six digits. */
export const CodeField = ({ phone, label, placeholder }: CodeFieldProps) => (
  <Field label={label} error={phone.error}>
    <Input
      ref={phone.codeField}
      inputMode="numeric"
      autoComplete="one-time-code"
      autoFocus
      placeholder={placeholder}
      className="figure text-2xl tracking-[0.25em]"
      value={phone.code}
      onChange={(event) => phone.typeCode(event.target.value)}
    />
  </Field>
);
