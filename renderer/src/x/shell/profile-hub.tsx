import { useEffect, useState } from "react";
import { useLocation, useNavigationType, useSearchParams } from "react-router";
import { Sheet } from "~/components/sheet.tsx";
import { useConfirm } from "~/components/use-confirm.tsx";
import { signOut } from "~/lib/account/sign-out.ts";
import { studentName } from "~/lib/account/student.ts";
import { events } from "~/lib/events.ts";
import { readSyncView } from "~/lib/home/sync-view.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { HubLinks, type HubPartProps } from "./hub-links.tsx";
import { HubNextStepCard, HubReadinessRow } from "./hub-progress.tsx";
import { HubWeekCard } from "./hub-week-card.tsx";
import { HubYouCard } from "./hub-you-card.tsx";

/** Opens the profile sheet from the rail or for a URL with `?hub=1`. */
export function ProfileHubHost() {
  const [isOpen, setIsOpen] = useState(false);
  const [query, setQuery] = useSearchParams();
  const isAskedFor = query.get("hub") === "1";
  const { key } = useLocation();
  const isReplaced = useNavigationType() === "REPLACE";

  // Keyboard shortcuts open other pages while the sheet is open.
  useEffect(() => {
    if (key && !isReplaced) setIsOpen(false);
  }, [key, isReplaced]);
  useEffect(() => events.openHub.on(() => setIsOpen(true)), []);
  useEffect(() => {
    if (!isAskedFor) return;
    setIsOpen(true);
    setQuery({}, { replace: true });
  }, [isAskedFor, setQuery]);
  return <ProfileHubSheet open={isOpen} onOpenChange={setIsOpen} />;
}

const SAVED = "Your progress is saved to your account and comes back when you sign in.";
const LOCKED_OUT =
  "You're offline. Your work stays on this computer, but you need a connection to sign in again.";

interface ProfileHubSheetProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
}

function ProfileHubSheet({ open, onOpenChange }: ProfileHubSheetProps) {
  const navigate = useNavigate();

  function go(route: PagePath) {
    onOpenChange(false);
    // With this, the pages of the set-up begin with the student's stored choices.
    navigate(route, { state: { isChange: true } });
  }
  return (
    <Sheet
      side="left"
      title="Your profile"
      description={studentName({ orFullName: true })}
      open={open}
      onOpenChange={onOpenChange}
    >
      <ProfileHub onGo={go} onClose={() => onOpenChange(false)} />
    </Sheet>
  );
}

/** Mounted each time the sheet opens, so its numbers are current and an unanswered question is forgotten. */
function ProfileHub({ onGo, onClose }: HubPartProps & { onClose: () => void }) {
  const { confirm, dialog } = useConfirm();

  async function leave() {
    const isSure = await confirm({
      title: "Sign out?",
      description: readSyncView().state === "offline" ? LOCKED_OUT : SAVED,
      confirmLabel: "Sign out",
    });
    if (!isSure) return;
    onClose();
    signOut();
  }
  return (
    <div className="grid grid-cols-1 gap-3">
      <HubYouCard onGo={onGo} />
      <HubWeekCard onGo={onGo} />
      <HubNextStepCard onGo={onGo} />
      <HubReadinessRow onGo={onGo} />
      <HubLinks onGo={onGo} onSignOut={leave} />
      {dialog}
    </div>
  );
}
