import type { TestDraft } from "~/lib/practice/setup/test-draft.ts";

/** A part of the builder: it shows the draft and answers the changed one. */
export interface DraftProps {
  draft: TestDraft;
  onChange: (draft: TestDraft) => void;
}
