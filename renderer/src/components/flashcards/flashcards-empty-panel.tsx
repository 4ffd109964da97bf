import { Layers, Sparkles } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { EmptyState } from "~/components/page-layout.tsx";

interface FlashcardsEmptyPanelProps {
  subject: string;
  isGenerating: boolean;
  onGenerate: () => void;
  onAdd: () => void;
}

export const FlashcardsEmptyPanel = (props: FlashcardsEmptyPanelProps) => (
  <EmptyState
    icon={Layers}
    title="No flashcards yet"
    description={
      <>
        Generate a deck with AI or add your own cards to start studying <b>{props.subject}</b>.
      </>
    }
    action={
      <>
        <Action disabled={props.isGenerating} onClick={props.onGenerate}>
          <Sparkles size={20} />
          {props.isGenerating ? "Generating…" : "Generate with AI"}
        </Action>
        <Action kind="quiet" onClick={props.onAdd}>
          Add a card manually
        </Action>
      </>
    }
  />
);
