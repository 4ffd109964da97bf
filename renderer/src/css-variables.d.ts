import "react";

declare module "react" {
  /** Allows CSS variables in the `style` attribute. */
  interface CSSProperties {
    [variable: `--${string}`]: string | number | undefined;
  }
}
