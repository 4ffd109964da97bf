import { refusalIn } from "~/lib/account/account-phone.ts";
import { failureText } from "~/lib/account/auth-flow.ts";
import { ApiError } from "~/lib/api/client.ts";

export const NO_CONNECTION = "No connection. Check your internet and try again.";

interface Words {
  /** For a refusal without a reason. */
  refused?: string;
  /** When no answer came that could be read. */
  unanswered?: string;
}

/** Says why a call failed: in the server's own words, in these, or else in the caller's. */
export const explainedBy =
  ({ refused, unanswered }: Words) =>
  (failure: unknown, otherwise: string) => {
    if (!(failure instanceof ApiError)) return failureText(failure, otherwise);
    if (failure.isNetworkError) return unanswered ?? otherwise;
    return refusalIn(failure).error ?? refused ?? otherwise;
  };
