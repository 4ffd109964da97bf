import { useState } from "react";
import { useLogOut } from "~/components/account/use-log-out.ts";
import { whoIsSignedIn } from "~/lib/account/student.ts";
import { isSetupComplete, isSignedIn } from "~/lib/session/session.ts";

/** The way out for somebody else: until a student has completed the set-up, every start opens it. */
export function SignedInAs() {
  // Read once, so that nothing appears while a sign-in on this page opens the next one.
  const [student] = useState(() => isSignedIn() && !isSetupComplete() && whoIsSignedIn());
  const { logOut, dialog } = useLogOut();
  if (!student) return null;
  return (
    <p className="note mt-6 text-center break-words">
      You are {student}.{" "}
      <button type="button" className="link" onClick={logOut}>
        Somebody else? Sign out
      </button>
      {dialog}
    </p>
  );
}
