interface PresenterProps {
  pose?: string;
  isTalking?: boolean;
}

/** Zorby, the character who presents the explainers. */
export const Presenter = ({ pose, isTalking }: PresenterProps) => (
  <svg aria-hidden viewBox="0 0 76 52" className="presenter" data-talking={isTalking || undefined}>
    <rect width="76" height="52" rx="26" className="fill-primary" />
    <circle cx="27" cy="21" r="4.5" className="fill-primary-foreground" />
    <circle cx="49" cy="21" r="4.5" className="fill-primary-foreground" />
    <path
      d={pose === "celebrate" ? "M24 32q14 14 28 0z" : "M30 34q8 6 16 0"}
      strokeWidth="3.5"
      strokeLinecap="round"
      strokeLinejoin="round"
      className={pose === "celebrate" ? "fill-primary-foreground" : "fill-none stroke-primary-foreground"}
    />
  </svg>
);
