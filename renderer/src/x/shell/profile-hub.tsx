import { useEffect, useReducer } from "react";
import { useLocation, useNavigationType, useSearchParams } from "react-router";
import { Sheet } from "~/components/sheet.tsx";
import { useConfirm } from "~/components/use-confirm.tsx";
import { signOut } from "~/lib/account/sign-out.ts";
import { studentName } from "~/lib/account/student.ts";
import { events } from "~/lib/events.ts";
import { beforeSigningOut } from "~/lib/home/sync-view.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { HubLinks } from "./hub-links.tsx";
import { HubNextStepCard, HubReadinessRow } from "./hub-progress.tsx";
import { HubWeekCard } from "./hub-week-card.tsx";
import { HubYouCard } from "./hub-you-card.tsx";

/** Opens the profile sheet from the rail or for a URL with `?hub=1`. */
export function ProfileHubHost() {
  const [{ isOpen, openings }, setIsOpen] = useReducer(countOpenings, { isOpen: false, openings: 0 });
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
  // The key makes a reopened sheet forget the question whether to sign out.
  return <ProfileHubSheet key={openings} open={isOpen} onOpenChange={setIsOpen} />;
}

const countOpenings = ({ openings }: { openings: number }, isOpen: boolean) => ({
  isOpen,
  openings: openings + Number(isOpen),
});

interface ProfileHubSheetProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
}

/** The profile sheet. Its parts are mounted each time it opens, so their numbers are current. */
function ProfileHubSheet({ open, onOpenChange }: ProfileHubSheetProps) {
  const navigate = useNavigate();
  const { confirm, dialog } = useConfirm();

  function go(route: PagePath) {
    onOpenChange(false);
    // With this, the pages of the set-up begin with the student's stored choices.
    navigate(route, { state: { isChange: true } });
  }
  async function leave() {
    const isSure = await confirm({
      title: "Sign out?",
      description: beforeSigningOut(),
      confirmLabel: "Sign out",
    });
    if (!isSure) return;
    onOpenChange(false);
    signOut();
  }
  return (
    <>
      <Sheet
        side="left"
        title="Your profile"
        description={studentName({ orFullName: true })}
        open={open}
        onOpenChange={onOpenChange}
      >
        <div className="grid grid-cols-1 gap-3">
          <HubYouCard onGo={go} />
          <HubWeekCard onGo={go} />
          <HubNextStepCard onGo={go} />
          <HubReadinessRow onGo={go} />
          <HubLinks onGo={go} onSignOut={leave} />
        </div>
      </Sheet>
      {open && dialog}
    </>
  );
}
