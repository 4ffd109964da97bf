import { useQuery } from "@tanstack/react-query";
import { type AccountSecurity, account } from "#common/api/account.ts";
import { momentInWords } from "#common/dates-and-numbers.ts";
import { LoadFailure } from "~/components/load-failure.tsx";
import { Group, RowSkeleton } from "~/components/page-kit.tsx";
import { call } from "~/lib/api/call.ts";
import { apiErrorText } from "~/lib/api/error-text.ts";
import { getUser } from "~/lib/session/session.ts";
import { askSupport } from "~/lib/support/ask-support.ts";
import { AccountData } from "./account-data.tsx";
import { ChangePassword } from "./change-password.tsx";
import { DeleteAccount } from "./delete-account.tsx";
import { Devices } from "./devices.tsx";
import { SettingsInfoRow, SettingsSection } from "./settings-section.tsx";
import { useWork } from "./use-work.ts";

export function SecurityTab() {
  const { data, error, isPending, isFetching, refetch } = useQuery({
    queryKey: ["account-security"],
    queryFn: () => call(account.security),
    staleTime: 0,
    retry: false,
  });
  const work = useWork();
  const email = getUser()?.email ?? "";
  const hasPassword = data?.signInMethods.password ?? false;

  return (
    <>
      {error && (
        <LoadFailure className="notice warm mb-5 justify-between" onRetry={refetch} isRetrying={isFetching}>
          {apiErrorText(error, "We could not load your account security settings.")}
        </LoadFailure>
      )}
      {isPending && <Placeholder />}
      {data && <SignInMethods methods={data.signInMethods} email={email} />}
      {hasPassword && <ChangePassword email={email} onChanged={refetch} />}
      <Devices session={isPending ? THIS_COMPUTER : data?.currentSession} work={work} />
      {isPending && <Placeholder />}
      {data && <RecentActivity {...data} />}
      <AccountData work={work} />
      <DeleteAccount email={email} hasPassword={hasPassword} work={work} />
    </>
  );
}

/** Shown until the server says since when. */
const THIS_COMPUTER = { isThisDevice: true, device: "", startedAt: "" };

/**
 * Fills the window until the server answers. Then the browser's scroll anchoring keeps the buttons in place, which only
 * works in a page that is long enough to scroll.
 */
const Placeholder = () => (
  <div className="min-h-screen [overflow-anchor:none]">
    <RowSkeleton rows={6} />
  </div>
);

interface SignInMethodsProps {
  methods: AccountSecurity["signInMethods"];
  email: string;
}

const SignInMethods = ({ methods, email }: SignInMethodsProps) => (
  <SettingsSection title="How you sign in">
    <Group>
      {methods.password && <SettingsInfoRow label="Email and password" value={email || "Yes"} />}
      {methods.phone && <SettingsInfoRow label="Text-message code" value="To your verified phone" />}
      {methods.google && <SettingsInfoRow label="Google" value="Connected" />}
      {methods.apple && <SettingsInfoRow label="Apple" value="Connected" />}
    </Group>
  </SettingsSection>
);

const MAX_SHOWN = 15;

const RecentActivity = ({ events }: AccountSecurity) => (
  <SettingsSection
    title="Recent activity"
    description={`Your latest sign-ins and account changes. Something you don't recognise? Change your password and sign out everywhere, then ${askSupport()}.`}
  >
    {events.length === 0 ? (
      <p>No activity recorded yet.</p>
    ) : (
      <Group>
        {events.slice(0, MAX_SHOWN).map(({ label, at, device, sameNetwork }) => (
          <SettingsInfoRow
            key={`${at} ${label}`}
            label={label}
            value={[momentInWords(at), device, sameNetwork && "this network"].filter(Boolean).join(" · ")}
          />
        ))}
      </Group>
    )}
  </SettingsSection>
);
