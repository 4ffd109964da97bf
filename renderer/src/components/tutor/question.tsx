import type { TutorMessage } from "~/lib/tutor/conversations.ts";

/** A message written by the student. */
export const Question = ({ message: { content, imageUri } }: { message: TutorMessage }) => (
  <div className="chat-question">
    {imageUri && <img src={imageUri} alt="attachment" />}
    {content && <p className="bubble">{content}</p>}
  </div>
);
