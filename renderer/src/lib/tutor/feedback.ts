import { stored } from "../storage/stored.ts";

/** Given a second time, a rating is taken back. */
export function setFeedback(messageId: string, value: "like" | "dislike") {
  const { [messageId]: before, ...others } = stored.tutorRatings.read();
  stored.tutorRatings.keep(before === value ? others : { ...others, [messageId]: value });
}
