import type { MockPaper } from "~/lib/practice/setup/mock-paper.ts";

/** A part of the screen: it shows the paper and answers the changed one. */
export interface MockPartProps {
  paper: MockPaper;
  onChange: (paper: MockPaper) => void;
}
