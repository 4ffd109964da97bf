import { useQuery } from "@tanstack/react-query";
import { Copy, Share2 } from "lucide-react";
import { useSearchParams } from "react-router";
import { grouped } from "#common/dates-and-numbers.ts";
import { WHATSAPP_SHARE } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { tell } from "~/lib/tell.ts";
import { type Standing, standingNow, waitlistShareText } from "~/lib/waitlist.ts";
import { counted } from "~/lib/words/counted.ts";
import { copyText } from "~/lib/words/share-text.ts";

const ASK_AGAIN_MS = 15_000;

export function WaitlistDashboardScreen() {
  const [address] = useSearchParams();
  const code = address.get("referralCode") ?? "";
  const stage = address.get("stage") ?? "";
  const { position, friends } = useStanding(code, Number.parseInt(address.get("position") ?? "", 10) || 1);

  const copy = () =>
    copyText(code || waitlistShareText("", stage)).then(
      () => tell.success("Copied!"),
      () => tell.error("Couldn't copy — try again."),
    );
  const share = () =>
    openOutside(`${WHATSAPP_SHARE}?text=${encodeURIComponent(waitlistShareText(code, stage))}`);
  return (
    <main className="mx-auto grid min-h-screen max-w-md content-center gap-4 p-5">
      <section className="paper text-center">
        <header className="grid justify-items-center gap-2 py-7">
          <h1 className="label">YOUR POSITION</h1>
          <p className="figure">#{grouped(position)}</p>
          <p className="note">
            {friends > 0
              ? `You've helped ${counted(friends, "friend")} join — keep going!`
              : "Share your link to move up the waitlist."}
          </p>
        </header>
        <div className="grid justify-items-center gap-2 px-5 py-6">
          <h2 className="label text-muted-foreground">YOUR REFERRAL CODE</h2>
          <button type="button" className="chip min-h-14 rounded-control px-6" onClick={copy}>
            <span className="figure text-2xl/8">{code || "— — —"}</span>
            <Copy size={18} aria-label="Copy" />
          </button>
          <p className="note">Every friend who uses this code moves you up the list</p>
        </div>
      </section>
      <div className="flex items-center gap-2">
        <Action className="flex-1" onClick={share}>
          Share on WhatsApp
        </Action>
        <IconButton edge icon={Share2} label="Copy to share" onClick={copy} />
      </div>
      <Action kind="secondary" href={pathTo("onboarding/carousel")}>
        Done
      </Action>
    </main>
  );
}

/** Returns the position from the time of joining, then the server's current one. */
function useStanding(code: string, position: number) {
  const joined: Standing = { position, friends: 0 };
  const { data } = useQuery({
    queryKey: ["waitlist", code],
    queryFn: ({ client, queryKey }) => standingNow(code, client.getQueryData<Standing>(queryKey) ?? joined),
    enabled: code !== "",
    initialData: joined,
    staleTime: 0,
    retry: false,
    refetchInterval: ASK_AGAIN_MS,
  });
  return data;
}
