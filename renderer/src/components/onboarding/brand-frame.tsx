import type { ReactNode } from "react";
import "./brand-frame.css";

interface BrandFrameProps {
  /** The content below the logo. */
  pane: ReactNode;
  /** The width of the right column. */
  width?: "form" | "wide" | "widest";
  children: ReactNode;
}

/** The page layout until the student has completed the setup. */
export const BrandFrame = ({ pane, width = "form", children }: BrandFrameProps) => (
  <div className="brand-frame">
    <aside className="brand-pane">
      <Logo />
      {pane}
    </aside>
    <main className="brand-content">
      <div className={width}>
        <div className="mb-6 md:hidden">
          <Logo />
        </div>
        {children}
      </div>
    </main>
  </div>
);

interface BrandHeadingProps {
  /** Line breaks in the title are kept. */
  title: string;
  /** A sentence below the title. */
  children: ReactNode;
}

/** The heading of an onboarding step. */
export const BrandHeading = ({ title, children }: BrandHeadingProps) => (
  <>
    <h1 className="title whitespace-pre-line">{title}</h1>
    <p className="mt-1 mb-5 text-muted-foreground">{children}</p>
  </>
);

const Logo = () => <img src="/images/logo.png" alt="Vazuzevu" className="brand-logo" />;
