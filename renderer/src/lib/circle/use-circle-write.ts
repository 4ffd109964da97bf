import { useQueryClient } from "@tanstack/react-query";
import { NOT_JOINED } from "#common/api/community.ts";
import { useNavigate } from "../navigation/use-navigate.ts";
import { tell } from "../tell.ts";
import { CIRCLE } from "./circle-cache.ts";
import { errorCode, isAnswerLost, say } from "./failures.ts";
import { circleHref } from "./links.ts";

interface WriteOptions {
  /** What the student is told when neither the server nor the connection explains the failure. */
  otherwise: string;
  /** Who has not joined Circle yet is led to the form for it, in place of a sentence. */
  joinFirst?: boolean;
  /** Called before they are led there. */
  onJoinFirst?: () => void;
  /** Shows the outcome before the server has answered. Gives what puts it back. */
  meanwhile?: () => () => void;
  /** Forms show the sentence in their own place. */
  onFailure?: (sentence: string) => void;
}

/** Sends a change to Circle. Gives the server's answer, or null once the student was told why it failed. */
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
      // The server may have done it all the same: what is on screen is read again as soon as that is possible.
      if (isAnswerLost(failure)) void cache.invalidateQueries({ queryKey: [CIRCLE] });
      return null;
    }
  };
}
