import { type ReactNode, useId } from "react";

interface SettingsSectionProps {
  title: string;
  description?: ReactNode;
  /** What there is to set, beside its description. */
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

/** One line of a `Group`: what it is at the left, what it says at the right. */
export const SettingsInfoRow = ({ label, value }: { label: string; value: ReactNode }) => (
  <div className="info-row">
    <span className="strong">{label}</span>
    <span className="note">{value}</span>
  </div>
);
