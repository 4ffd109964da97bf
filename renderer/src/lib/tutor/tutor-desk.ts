import { createStore } from "zustand/vanilla";
import { stored } from "../stored.ts";
import { askTutor } from "./ask-tutor.ts";
import {
  freshConversation,
  type TutorConversation,
  type TutorMessage,
  withQuestion,
} from "./conversations.ts";
import { saveConversations } from "./kept-conversations.ts";

interface Desk {
  /** All that were there when it opened and that began since, also those that no longer find room in the storage. */
  conversations: TutorConversation[];
  activeId: string;
  /** One question at a time. */
  isPending: boolean;
}

export type TutorDesk = ReturnType<typeof openTutorDesk>;

const MOST_HISTORY = 6;
const ABOUT_A_PHOTO = "What can you tell me about this image?";

/** Where the student sits now. */
let current: TutorDesk | undefined;

/** Answers the way to leave it. */
export function sitDownAt(desk: TutorDesk) {
  current = desk;
  return () => {
    if (current === desk) current = undefined;
  };
}

/**
 * The student's conversations with the tutor; `first` is for whoever has none. Nothing is stored until something is
 * said or changed.
 */
export function openTutorDesk(subject: string | null, first = freshConversation(subject, Date.now())) {
  const known = stored.tutorConversations.read();
  const conversations = known.length > 0 ? known : [first];
  const desk = createStore<Desk>(() => ({
    conversations,
    activeId: conversations[0]?.id ?? "",
    isPending: false,
  }));

  const change = (conversations: TutorConversation[]) => {
    desk.setState({ conversations });
    saveConversations(conversations);
  };
  const withChanged = (changed: TutorConversation) =>
    desk.getState().conversations.map((one) => (one.id === changed.id ? changed : one));
  const replace = (changed: TutorConversation) => change(withChanged(changed));

  async function requestReply(id: string, { content, imageUri }: TutorMessage, messages: TutorMessage[]) {
    desk.setState({ isPending: true });
    const answer = await askTutor({
      message: content,
      subject,
      history: messages.slice(-MOST_HISTORY - 1, -1).map(({ role, content }) => ({ role, content })),
      imageBase64: imageUri,
    });
    deliver(id, answer);
    desk.setState({ isPending: false });
  }

  return {
    ...desk,
    change,

    newConversation() {
      const fresh = freshConversation(subject, Date.now());
      change([fresh, ...desk.getState().conversations]);
      desk.setState({ activeId: fresh.id });
    },

    choose: (activeId: string) => desk.setState({ activeId }),

    togglePin: (conversation: TutorConversation) =>
      replace({ ...conversation, pinned: !conversation.pinned }),

    deleteConversation(id: string) {
      const others = desk.getState().conversations.filter((one) => one.id !== id);
      const left = others.length > 0 ? others : [freshConversation(subject, Date.now())];
      change(left);
      if (activeIn(desk.getState()) !== undefined) return;
      desk.setState({ activeId: left[0]?.id });
    },

    /** The conversation stays in its place, as if nothing had been said in it. */
    clearConversation() {
      const conversation = activeIn(desk.getState());
      const { title, messages } = freshConversation(subject, Date.now());
      if (conversation) replace({ ...conversation, title, messages });
    },

    /** False when it can't be sent now. */
    sendMessage(text: string, imageUri?: string) {
      const conversation = activeIn(desk.getState());
      const words = text.trim();
      if (!conversation || desk.getState().isPending || !(words || imageUri)) return false;
      const timestamp = Date.now();
      const question: TutorMessage = {
        id: `u-${timestamp}`,
        role: "user",
        content: words || ABOUT_A_PHOTO,
        timestamp,
        ...(imageUri && { imageUri }),
      };
      const asked = withQuestion(conversation, question);
      replace(asked);
      void requestReply(asked.id, question, asked.messages);
      return true;
    },

    /**
     * Asks again for the answer at this place. It goes, and whatever came after it; where the page could be gone
     * before the new answer comes, they stay in the storage until then.
     */
    regenerate(index: number, outlivesPage = true) {
      const conversation = activeIn(desk.getState());
      const before = conversation?.messages.slice(0, index) ?? [];
      const question = before.findLast(({ role }) => role === "user");
      if (!conversation || !question || desk.getState().isPending) return;
      const shortened = withChanged({ ...conversation, messages: before });
      if (outlivesPage) change(shortened);
      else desk.setState({ conversations: shortened });
      void requestReply(conversation.id, question, before);
    },
  };
}

export const activeIn = ({ conversations, activeId }: Desk) =>
  conversations.find(({ id }) => id === activeId);

/** An answer finds its conversation wherever the student is by then; one that was deleted gets none. */
function deliver(id: string, answer: TutorMessage) {
  const conversations = current?.getState().conversations ?? stored.tutorConversations.read();
  if (!conversations.some((one) => one.id === id)) return;
  const answered = conversations.map((one) =>
    one.id === id ? { ...one, messages: [...one.messages, answer], updatedAt: answer.timestamp } : one,
  );
  if (current) current.change(answered);
  else saveConversations(answered);
}
