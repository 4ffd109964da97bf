import type { ReactNode } from "react";
import "./brand-frame.css";

interface BrandFrameProps {
  /** Stands under the logo. */
  pane: ReactNode;
  /** Of the column at the right. */
  width?: "form" | "wide" | "widest";
  children: ReactNode;
}

/** The window's frame until the student is set up. */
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
  /** In the lines that it is written in. */
  title: string;
  /** A sentence that says more. */
  children: ReactNode;
}

/** What a step asks of the student. */
export const BrandHeading = ({ title, children }: BrandHeadingProps) => (
  <>
    <h1 className="title whitespace-pre-line">{title}</h1>
    <p className="mt-1 mb-5 text-muted-foreground">{children}</p>
  </>
);

const Logo = () => <img src="/images/logo.png" alt="Vazuzevu" className="brand-logo" />;
