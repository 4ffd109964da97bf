import { useState } from "react";
import { Action } from "~/components/action.tsx";
import type { SignInResult } from "~/lib/account/auth-flow.ts";
import { startOAuth } from "~/lib/account/google-sign-in.ts";

interface GoogleSignInProps {
  onResult: (result: SignInResult) => void;
}

/** The student signs in in the system browser, which leads back here. */
export function GoogleSignIn({ onResult }: GoogleSignInProps) {
  const [isInBrowser, setIsInBrowser] = useState(false);

  async function start() {
    setIsInBrowser(true);
    const end = (result: SignInResult) => {
      setIsInBrowser(false);
      onResult(result);
    };
    await startOAuth(end).catch(() => end({ ok: false, error: "Your browser could not be opened." }));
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
    <path
      fill="#4285f4"
      d="M23 12.3c0-.8-.1-1.6-.2-2.3H12v4.5h6.2a5.3 5.3 0 0 1-2.3 3.5v2.9h3.7c2.2-2 3.4-5 3.4-8.6z"
    />
    <path
      fill="#34a853"
      d="M12 23.5c3.1 0 5.7-1 7.6-2.8l-3.7-2.9a7 7 0 0 1-10.4-3.6H1.7v3A11.5 11.5 0 0 0 12 23.5z"
    />
    <path fill="#fbbc05" d="M5.5 14.2a6.9 6.9 0 0 1 0-4.4v-3H1.7a11.5 11.5 0 0 0 0 10.4z" />
    <path
      fill="#ea4335"
      d="M12 5.1c1.7 0 3.2.6 4.4 1.7l3.3-3.3A11.5 11.5 0 0 0 1.7 6.8l3.8 3A6.9 6.9 0 0 1 12 5.1z"
    />
  </svg>
);
