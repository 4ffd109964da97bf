import type { MockPaper } from "~/lib/practice/setup/mock-paper.ts";

/** Props of a part of the screen, which shows the paper and reports changes. */
export interface MockPartProps {
  paper: MockPaper;
  onChange: (paper: MockPaper) => void;
}
