import { useQueryClient } from "@tanstack/react-query";
import { NOT_JOINED } from "#common/api/community.ts";
import { useNavigate } from "../navigation/use-navigate.ts";
import { tell } from "../tell.ts";
import { CIRCLE } from "./circle-cache.ts";
import { errorCode, isAnswerLost, say } from "./failures.ts";
import { circleHref } from "./links.ts";

interface WriteOptions {
  /** Message for errors that neither the server nor a missing connection explains. */
  otherwise: string;
  /** Opens the join form instead of showing an error if the student hasn't joined Circle. */
  joinFirst?: boolean;
  /** Called before the join form opens. */
  onJoinFirst?: () => void;
  /** Applies an optimistic update. Returns a function that undoes it. */
  meanwhile?: () => () => void;
  /** Shows the error; by default as a short message. */
  onFailure?: (sentence: string) => void;
}

/** Returns a function that sends a change to Circle. It resolves to the response, or to null after showing an error. */
export function useCircleWrite() {
  const cache = useQueryClient();
  const navigate = useNavigate();

  return async <Answer>(
    send: () => Promise<Answer>,
    options: WriteOptions,
  ): Promise<{ answer: Answer } | null> => {
    const { otherwise, joinFirst, onJoinFirst, meanwhile, onFailure = tell.warning } = options;
    const putBack = meanwhile?.();
    try {
      return { answer: await send() };
    } catch (failure) {
      putBack?.();
      if (joinFirst && errorCode(failure) === NOT_JOINED) {
        onJoinFirst?.();
        navigate(circleHref.welcome);
      } else onFailure(say(failure, otherwise));
      // The server may have stored the change, so everything is reloaded when possible.
      if (isAnswerLost(failure)) void cache.invalidateQueries({ queryKey: [CIRCLE] });
      return null;
    }
  };
}
