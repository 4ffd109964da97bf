import { ChevronRight, Lightbulb } from "lucide-react";
import { useState } from "react";
import { isRecord } from "#common/is-record.ts";
import { Action } from "~/components/action.tsx";
import { Each } from "~/components/each.tsx";
import { RichText } from "~/components/rich-text.tsx";
import { textOf } from "~/lib/lessons/activity-answers.ts";
import { imageOf, promptOf } from "~/lib/lessons/item-kinds.ts";
import { ActivityButton, ActivityFrame, type ActivityProps } from "./activity.tsx";

const REVEAL = 6;

/** A text to read, or a picture whose meaning the student guesses before revealing it. */
export const TeachActivity = (props: ActivityProps) =>
  props.content.kind === REVEAL ? <Reveal {...props} /> : <Reading {...props} />;

function Reading({ content, onDone }: ActivityProps) {
  const { bigPicture, definition, prompt, highlights, examWeightNote } = content;
  const heading = promptOf(content);
  const body = textOf(bigPicture ?? definition ?? prompt);
  const isOneText = body === heading;
  const words = Array.isArray(highlights) ? highlights.filter(isRecord) : [];
  return (
    <ActivityFrame
      heading={heading}
      isMarkdown={isOneText}
      image={imageOf(content)}
      action={<GotIt onPress={() => onDone({ correct: true })} />}
    >
      {body && !isOneText && (
        <RichText as="div" mode="markdown" className="question">
          {body}
        </RichText>
      )}
      {words.length > 0 && (
        <dl className="highlights">
          <Each of={words}>
            {({ word, hint }) => (
              <div>
                <dt>{textOf(word)}</dt>
                <dd>{textOf(hint)}</dd>
              </div>
            )}
          </Each>
        </dl>
      )}
      {typeof examWeightNote === "string" && examWeightNote && (
        <p className="notice flex gap-3">
          <Lightbulb size={20} className="mt-0.75 text-primary" />
          {examWeightNote}
        </p>
      )}
    </ActivityFrame>
  );
}

function Reveal({ content, onDone }: ActivityProps) {
  const [isRevealed, setRevealed] = useState(false);
  return (
    <ActivityFrame
      heading={textOf(content.prompt)}
      action={<GotIt disabled={!isRevealed} onPress={() => onDone({ correct: true })} />}
    >
      <div className="veiled">
        {imageOf(content) && <img src={imageOf(content)} alt="" className="activity-image" />}
        {!isRevealed && (
          <div className="veil">
            <Action onClick={() => setRevealed(true)}>Reveal answer</Action>
          </div>
        )}
      </div>
      <p role="status" className="title text-primary">
        {isRevealed && textOf(content.revealLabel)}
      </p>
    </ActivityFrame>
  );
}

const GotIt = (props: { disabled?: boolean; onPress: () => void }) => (
  <ActivityButton {...props}>
    Got it
    <ChevronRight size={20} />
  </ActivityButton>
);
