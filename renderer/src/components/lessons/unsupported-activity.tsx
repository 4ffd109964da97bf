import { ChevronRight } from "lucide-react";
import { imageOf, promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityButton, ActivityFrame, type ActivityProps } from "./activity.tsx";

/** Shown for activity types that this version doesn't know. Skipping one doesn't affect the score. */
export const UnsupportedActivity = ({ content, onDone }: ActivityProps) => (
  <ActivityFrame
    heading={promptOf(content) || "This part of the lesson needs a newer version of Vazuzevu"}
    image={imageOf(content)}
    action={
      <ActivityButton onPress={() => onDone({ correct: true })}>
        Skip
        <ChevronRight size={20} />
      </ActivityButton>
    }
  >
    <p>Update Vazuzevu to see this activity. You can carry on with the rest of the lesson now.</p>
  </ActivityFrame>
);
