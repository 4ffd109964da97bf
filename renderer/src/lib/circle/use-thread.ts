import { useQueryClient } from "@tanstack/react-query";
import { circleApi } from "./circle-api.ts";
import { CIRCLE } from "./circle-cache.ts";
import { useCircle } from "./use-circle.ts";

/** The id of a post or of a past question; the other one is empty. */
export interface ThreadAddress {
  post?: string;
  question?: string;
}

/** A thread. A past question has none before its first explanation. */
export function useThread({ post = "", question = "" }: ThreadAddress) {
  const cache = useQueryClient();
  const asked = useCircle(["question", question], () => circleApi.fetchQuestion(question), {
    enabled: question !== "",
  });
  const id = post || asked.data?.postId || "";
  const thread = useCircle(["thread", id], () => circleApi.fetchThread(id), { enabled: id !== "" });
  return {
    thread: thread.data,
    question: thread.data?.question ?? asked.data ?? null,
    /** The thread exists and is being loaded. */
    isAwaited: id !== "" && !thread.data,
    error: asked.error ?? thread.error,
    load: () => cache.invalidateQueries({ queryKey: [CIRCLE] }),
  };
}
