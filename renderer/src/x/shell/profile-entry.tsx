import { Avatar, AvatarFallback, AvatarImage } from "~/components/avatar.tsx";
import { Link } from "~/components/link.tsx";
import { Hint } from "~/components/tooltip.tsx";
import { initialOf, studentName, studentPicture } from "~/lib/account/student.ts";
import { events } from "~/lib/events.ts";
import { useSurfaceFlag } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { useOnline } from "~/lib/use-sync-store.ts";
import { ProfileHubHost } from "./profile-hub.tsx";

interface ProfileEntryProps {
  isCollapsed: boolean;
  isCurrent: boolean;
}

/**
 * The student's entry at the bottom of the rail. Opens the profile sheet if it is enabled, and the profile page
 * otherwise.
 */
export function ProfileEntry({ isCollapsed, isCurrent }: ProfileEntryProps) {
  const hasHub = useSurfaceFlag("learn_hub_v2_enabled");
  const isOnline = useOnline();
  useStored(stored.user);
  useStored(stored.userStats);
  const name = studentName();
  const named = isOnline ? name : `${name} (offline)`;

  if (hasHub) {
    return (
      <>
        <Hint text="Your profile" side="right">
          <button
            type="button"
            aria-label={`Your profile: ${named}`}
            className="rail-profile hub"
            onClick={events.openHub.send}
          >
            <Portrait name={name} isOnline={isOnline} />
          </button>
        </Hint>
        <ProfileHubHost />
      </>
    );
  }
  const link = (
    <Link
      to={pathTo("profile")}
      aria-label={`Profile — ${named}`}
      aria-current={isCurrent ? "page" : undefined}
      className="rail-profile"
    >
      <Portrait name={name} isOnline={isOnline} />
      {!isCollapsed && <span className="truncate">{name}</span>}
    </Link>
  );
  if (!isCollapsed) return link;
  return (
    <Hint text={name} side="right">
      {link}
    </Hint>
  );
}

const Portrait = ({ name, isOnline }: { name: string; isOnline: boolean }) => (
  <span className="presence" data-online={isOnline}>
    <Avatar size="lg">
      <AvatarImage src={studentPicture()} />
      <AvatarFallback>{initialOf(name)}</AvatarFallback>
    </Avatar>
  </span>
);
