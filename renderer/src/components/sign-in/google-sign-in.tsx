import { useState } from "react";
import { Action } from "~/components/action.tsx";
import type { SignInResult } from "~/lib/account/auth-flow.ts";
import { GOOGLE_MARK } from "~/lib/account/google-mark.ts";
import { startOAuth } from "~/lib/account/google-sign-in.ts";

interface GoogleSignInProps {
  /** Returns a signal that is aborted when the student gives up. */
  begin: () => AbortSignal;
  onResult: (result: SignInResult, givenUp: AbortSignal) => void;
}

/** Opens Google's sign-in in the system browser, which then returns to the application. */
export function GoogleSignIn({ begin, onResult }: GoogleSignInProps) {
  const [isInBrowser, setIsInBrowser] = useState(false);

  async function start() {
    setIsInBrowser(true);
    const givenUp = begin();
    const end = (result: SignInResult) => {
      setIsInBrowser(false);
      onResult(result, givenUp);
    };
    await startOAuth(end, { givenUp }).catch(() =>
      end({ ok: false, error: "Your browser could not be opened." }),
    );
  }
  return (
    <div className="grid gap-2">
      <Action kind="secondary" onClick={start}>
        <GoogleMark /> Continue with Google
      </Action>
      {isInBrowser && (
        <p role="status" className="note text-center">
          Choose your account in the browser window that has opened.
        </p>
      )}
      <p className="note mt-2 flex items-center gap-3 before:flex-1 before:border-t after:flex-1 after:border-t">
        or with your email
      </p>
    </div>
  );
}

const GoogleMark = () => (
  <svg width="20" height="20" viewBox="0 0 24 24" aria-hidden="true">
    {GOOGLE_MARK.map(({ fill, d }) => (
      <path key={fill} fill={fill} d={d} />
    ))}
  </svg>
);
