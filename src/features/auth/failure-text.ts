import { refusalIn } from "~/lib/account/account-phone.ts";
import { failureText } from "~/lib/account/auth-flow.ts";
import { ApiError } from "~/lib/api/client.ts";

export const NO_CONNECTION = "No connection. Check your internet and try again.";

interface Words {
  /** Used if the server refuses without giving a reason. */
  refused?: string;
  /** Used if there is no readable response. */
  unanswered?: string;
}

/** Returns a function that describes a failed call: in the server's words, else in these, else in the caller's. */
export const failureTextWith =
  ({ refused, unanswered }: Words) =>
  (failure: unknown, otherwise: string) => {
    if (!(failure instanceof ApiError)) return failureText(failure, otherwise);
    if (failure.isNetworkError) return unanswered ?? otherwise;
    return refusalIn(failure).error ?? refused ?? otherwise;
  };
