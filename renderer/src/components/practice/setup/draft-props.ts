import type { TestDraft } from "~/lib/practice/setup/test-draft.ts";

/** Props of a part of the test builder, which shows the draft and reports changes. */
export interface DraftProps {
  draft: TestDraft;
  onChange: (draft: TestDraft) => void;
}
