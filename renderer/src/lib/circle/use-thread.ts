import { useQueryClient } from "@tanstack/react-query";
import { circleApi } from "./circle-api.ts";
import { CIRCLE } from "./circle-cache.ts";
import { useCircle } from "./use-circle.ts";

/** A post or a past question; the other one is empty. */
export interface ThreadAddress {
  post?: string;
  question?: string;
}

/** A conversation. That of a past question begins with its first explanation; until then there is only the question. */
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
    /** There is a thread, but it has not come yet. */
    isAwaited: id !== "" && !thread.data,
    error: asked.error ?? thread.error,
    load: () => cache.invalidateQueries({ queryKey: [CIRCLE] }),
  };
}
