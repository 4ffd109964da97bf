import { type ReactNode, useId } from "react";

interface SettingsSectionProps {
  title: string;
  description?: ReactNode;
  /** The section's controls, beside its description. */
  children: ReactNode;
}

export function SettingsSection({ title, description, children }: SettingsSectionProps) {
  const heading = useId();
  return (
    <section aria-labelledby={heading} className="settings-section">
      <div>
        <h3 id={heading} className="lead">
          {title}
        </h3>
        {description && <p className="note">{description}</p>}
      </div>
      <div>{children}</div>
    </section>
  );
}

/** A row of a `Group` with a label at the left and a value at the right. */
export const SettingsInfoRow = ({ label, value }: { label: string; value: ReactNode }) => (
  <div className="info-row">
    <span className="strong">{label}</span>
    <span className="note">{value}</span>
  </div>
);
