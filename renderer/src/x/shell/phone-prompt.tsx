import { useQueryClient } from "@tanstack/react-query";
import { lazy, Suspense, useEffect, useState } from "react";
import { useLocation } from "react-router";
import { notePromptShown, wantedPrompt, whoMayBeAsked } from "~/lib/account/phone-prompt.ts";

const PhoneDialog = lazy(async () => ({
  default: (await import("~/components/account/phone/phone-dialog.tsx")).PhoneDialog,
}));

const DELAY_MS = 2500;

/**
 * Asks the student for a phone number if the server requests one. Waits until the student has stayed on a page for a
 * moment.
 */
export function PhonePrompt() {
  const { pathname } = useLocation();
  const [mode, setMode] = useState<"soft" | "required">();
  const [isOpen, setIsOpen] = useState(false);
  const client = useQueryClient();

  useEffect(() => {
    const student = whoMayBeAsked(pathname);
    if (!student) return;
    let isStillHere = true;
    const timer = setTimeout(async () => {
      const wanted = await wantedPrompt(student);
      if (!isStillHere || !wanted) return;
      notePromptShown(student);
      setMode(wanted);
      setIsOpen(true);
    }, DELAY_MS);
    return () => {
      isStillHere = false;
      clearTimeout(timer);
    };
  }, [pathname]);

  const close = () => setIsOpen(false);
  function noteNumber() {
    close();
    // The settings page may be open behind the dialog, and would go on saying that there is no number.
    void client.resetQueries({ queryKey: ["account-identity"] });
  }
  return (
    mode && (
      <Suspense>
        <PhoneDialog open={isOpen} mode={mode} onVerified={noteNumber} onDismiss={close} />
      </Suspense>
    )
  );
}
