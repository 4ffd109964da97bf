import { skipToken, useQuery, useQueryClient } from "@tanstack/react-query";
import { circleApi } from "./circle-api.ts";
import { CIRCLE, knownPost, knownQuestion } from "./circle-cache.ts";
import { circleClosed } from "./failures.ts";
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
    initialData: () => knownQuestion(cache, question),
  });
  const id = post || asked.data?.postId || "";
  const thread = useCircle(["thread", id], () => circleApi.fetchThread(id), { enabled: id !== "" });
  const { data: known } = useQuery({
    queryKey: [CIRCLE, "post", post],
    queryFn: skipToken,
    initialData: () => knownPost(cache, post),
  });
  return {
    thread: thread.data,
    /** Shown before its replies. Null for a past question, and for a post that no longer exists. */
    post: thread.data?.post ?? (known?.question || circleClosed(thread.error) ? null : known),
    question: thread.data?.question ?? asked.data ?? null,
    /** The thread exists and is being loaded. */
    isAwaited: id !== "" && !thread.data,
    error: asked.error ?? thread.error,
    load: () => cache.invalidateQueries({ queryKey: [CIRCLE] }),
  };
}
