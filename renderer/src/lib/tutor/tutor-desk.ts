import { createStore } from "zustand/vanilla";
import { changedAt } from "#common/changed-at.ts";
import { stored } from "../storage/stored.ts";
import { tell } from "../tell.ts";
import { askTutor, type TutorOptions } from "./ask-tutor.ts";
import {
  freshConversation,
  type TutorConversation,
  type TutorMessage,
  withQuestion,
} from "./conversations.ts";
import { photosIn, saveConversations } from "./kept-conversations.ts";
import { smallCopy } from "./photo.ts";

interface Desk {
  /** All stored conversations and the new ones, including those without room in the storage. */
  conversations: TutorConversation[];
  activeId: string;
  /** True while a question is being answered; only one can be sent at a time. */
  isPending: boolean;
  /**
   * The message that is being regenerated. It and all later ones are hidden, and only deleted once a new reply has
   * arrived.
   */
  regenerated: Place | null;
}

interface Place {
  conversation: string;
  index: number;
}

export type TutorDesk = ReturnType<typeof openTutorDesk>;

const MAX_HISTORY = 6;
const ABOUT_A_PHOTO = "What can you tell me about this image?";

/** The desk of the open page. */
let current: TutorDesk | undefined;

/** Sets the current desk. Returns a function that unsets it. */
export function setCurrentDesk(desk: TutorDesk) {
  current = desk;
  return () => {
    if (current === desk) current = undefined;
  };
}

/**
 * Creates the state of the tutor page. `first` is the conversation for students who have none. Nothing is stored
 * until the student changes something.
 */
export function openTutorDesk(
  subject: string | null,
  first = freshConversation(subject, Date.now()),
  options?: TutorOptions,
) {
  const known = stored.tutorConversations.read();
  const conversations = known.length > 0 ? known : [first];
  const desk = createStore<Desk>(() => ({
    conversations,
    activeId: conversations[0]?.id ?? "",
    isPending: false,
    regenerated: null,
  }));

  const change = (conversations: TutorConversation[]) => {
    desk.setState({ conversations });
    saveConversations(conversations);
  };
  const replace = (changed: TutorConversation) =>
    change(desk.getState().conversations.map((one) => (one.id === changed.id ? changed : one)));

  async function requestReply({ content, imageUri }: TutorMessage, messages: TutorMessage[]) {
    desk.setState({ isPending: true });
    const history = messages.slice(-MAX_HISTORY - 1, -1).map(({ role, content }) => ({ role, content }));
    return askTutor({ message: content, subject, history, imageBase64: imageUri }, options);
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

    /** Deletes the messages, but keeps the conversation in the list. */
    clearConversation() {
      const conversation = activeIn(desk.getState());
      const { title, messages } = freshConversation(subject, Date.now());
      if (conversation) replace({ ...conversation, title, messages });
    },

    /** Returns false if it can't be sent now. */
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
      const [previousPhoto] = imageUri ? photosIn(desk.getState().conversations) : [];
      const asked = withQuestion(conversation, question);
      replace(asked);
      if (previousPhoto) void shrinkPhoto(previousPhoto);
      void requestReply(question, asked.messages).then(({ message }) => {
        deliver(asked.id, (messages) => [...messages, message]);
        desk.setState({ isPending: false });
      });
      return true;
    },

    /**
     * Requests another reply. The old one and all later messages are replaced once it has arrived; if that fails,
     * nothing changes.
     */
    async regenerate(index: number) {
      const conversation = activeIn(desk.getState());
      const before = conversation?.messages.slice(0, index) ?? [];
      const question = before.findLast(({ role }) => role === "user");
      if (!conversation || !question || desk.getState().isPending) return;
      const replaced = conversation.messages.slice(index);
      desk.setState({ regenerated: { conversation: conversation.id, index } });
      const { isReply, message } = await requestReply(question, before);
      if (isReply) deliver(conversation.id, (messages) => withNewReply(messages, index, replaced, message));
      else tell.warning(message.content);
      desk.setState({ isPending: false, regenerated: null });
    },
  };
}

export const activeIn = ({ conversations, activeId }: Desk) =>
  conversations.find(({ id }) => id === activeId);

/** Returns how many messages of the active conversation to show; undefined for all. */
export const shownLength = ({ activeId, regenerated }: Desk) =>
  regenerated?.conversation === activeId ? regenerated.index : undefined;

/**
 * Puts the new reply in the place of the replaced messages, and keeps what was asked since. If the conversation was
 * cleared meanwhile, the reply is added at its end.
 */
function withNewReply(
  messages: TutorMessage[],
  index: number,
  replaced: TutorMessage[],
  reply: TutorMessage,
) {
  const isStillThere = messages[index]?.id === replaced[0]?.id;
  return isStillThere ? messages.toSpliced(index, replaced.length, reply) : [...messages, reply];
}

/** Only the latest photo is likely to be sent again, with "Regenerate". */
async function shrinkPhoto({ id, imageUri: photo = "" }: TutorMessage) {
  const imageUri = await smallCopy(photo).catch(() => photo);
  const shrunk = (message: TutorMessage) => (message.id === id ? { ...message, imageUri } : message);
  changeAll((conversations) => conversations.map((one) => ({ ...one, messages: one.messages.map(shrunk) })));
}

/** Adds a reply to its conversation. Ignored if the conversation was deleted. */
const deliver = (id: string, answered: (messages: TutorMessage[]) => TutorMessage[]) =>
  changeAll((conversations) =>
    conversations.map((one) =>
      one.id === id
        ? { ...one, messages: answered(one.messages), updatedAt: changedAt(one.updatedAt, Date.now()) }
        : one,
    ),
  );

/** Changes the conversations, even if another tutor page or none is open by now. */
function changeAll(change: (conversations: TutorConversation[]) => TutorConversation[]) {
  if (current) current.change(change(current.getState().conversations));
  else saveConversations(change(stored.tutorConversations.read()));
}
