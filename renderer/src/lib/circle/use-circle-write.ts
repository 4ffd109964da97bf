import { useQueryClient } from "@tanstack/react-query";
import { useRef } from "react";
import { NOT_JOINED } from "#common/api/community.ts";
import { useNavigate } from "../navigation/use-navigate.ts";
import { stopTelling, tell } from "../tell.ts";
import { CIRCLE } from "./circle-cache.ts";
import { errorCode, errorMessage, isResponseLost } from "./failures.ts";
import { circleHref } from "./links.ts";

interface WriteOptions {
  /** Message for errors that neither the server nor a missing connection explains. */
  fallbackMessage: string;
  /** Opens the join form instead of showing an error if the student hasn't joined Circle. */
  joinFirst?: boolean;
  /** Called before the join form opens. */
  onJoinFirst?: () => void;
  /** Applies an optimistic update. Returns a function that undoes it. */
  optimisticUpdate?: () => () => void;
  /** Shows the error; by default as a short message. */
  onFailure?: (sentence: string) => void;
}

/** Returns a function that sends a change to Circle. It resolves to the response, or to null after showing an error. */
export function useCircleWrite() {
  const cache = useQueryClient();
  const navigate = useNavigate();
  const lastFailure = useRef("");

  return async <Answer>(
    send: () => Promise<Answer>,
    options: WriteOptions,
  ): Promise<{ answer: Answer } | null> => {
    const { fallbackMessage, joinFirst, onJoinFirst, optimisticUpdate, onFailure = tell.warning } = options;
    // Otherwise the message would still be there after a successful second attempt.
    stopTelling(lastFailure.current);
    const undo = optimisticUpdate?.();
    try {
      return { answer: await send() };
    } catch (failure) {
      undo?.();
      if (joinFirst && errorCode(failure) === NOT_JOINED) {
        onJoinFirst?.();
        navigate(circleHref.welcome);
      } else {
        lastFailure.current = errorMessage(failure, fallbackMessage);
        onFailure(lastFailure.current);
      }
      // The server may have stored the change, so everything is reloaded when possible.
      if (isResponseLost(failure)) void cache.invalidateQueries({ queryKey: [CIRCLE] });
      return null;
    }
  };
}
