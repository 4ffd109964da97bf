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

const Logo = () => <img src="/images/logo.png" alt="Vazuzevu" className="brand-logo" />;
