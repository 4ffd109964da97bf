import { useState } from "react";
import { useSearchParams } from "react-router";
import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { Screen, StatePanel } from "~/components/page-kit.tsx";
import { circleApi } from "~/lib/circle/circle-api.ts";
import { touchCircle } from "~/lib/circle/circle-changed.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { offerIn, type ShareOffer } from "~/lib/circle/milestone-offer.ts";
import { declineShare, share } from "~/lib/circle/milestone-shares.ts";
import { milestoneLine } from "~/lib/circle/milestone-words.ts";
import { useCircle } from "~/lib/circle/use-circle.ts";
import { useCircleWrite } from "~/lib/circle/use-circle-write.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { tell } from "~/lib/tell.ts";
import { Face } from "../face.tsx";
import { CircleTickBox } from "../tick-box.tsx";
import { MilestoneArt } from "./milestone-art.tsx";

/** Asks the student whether to share a test's milestone in Circle. */
export function CircleShareScreen() {
  const [address] = useSearchParams();
  const offer = offerIn(address);
  if (!offer) {
    return (
      <Screen width="reading" title="Share" back={pathTo("home")}>
        <StatePanel
          kind="empty"
          title="Nothing to share here"
          actionLabel="Go to Circle"
          actionHref={circleHref.home}
        />
      </Screen>
    );
  }
  return (
    <Screen width="reading" title="Share with your Circle" back={pathTo("tests")}>
      <Offer key={offer.key} offer={offer} />
    </Screen>
  );
}

const SHARED = {
  sent: "Shared with your Circle",
  queued: "It will be shared when you are online",
  held: "It will be shared when your result has arrived",
};

function Offer({ offer: { key, claim, milestone, pct } }: { offer: ShareOffer }) {
  // Both requests are optional: the screen works without their data.
  const { data: me } = useCircle(["me"], circleApi.fetchMe);
  const { data: prefs } = useCircle(["prefs"], circleApi.fetchPrefs);
  const [showScore, setShowScore] = useState(false);
  const [isSharing, setSharing] = useState(false);
  const navigate = useNavigate();
  const write = useCircleWrite();
  const shown = { ...milestone, score: showScore ? pct : null };

  async function send() {
    if (me && !me.onboarded) return navigate(circleHref.welcome);
    setSharing(true);
    const sent = await write(() => share(key, { ...claim, showScore }), {
      fallbackMessage: "It wasn't shared. Try again.",
      joinFirst: true,
    });
    setSharing(false);
    if (!sent) return;
    touchCircle();
    tell.success(SHARED[sent.answer]);
    navigate(circleHref.home);
  }

  function decline() {
    declineShare(key);
    navigate(-1);
  }

  return (
    <div className="grid justify-items-start gap-5">
      <Preview name={me?.profile?.name || "You"} milestone={shown} />
      {pct !== null && (
        <CircleTickBox checked={showScore} onChange={setShowScore}>
          Show my score
        </CircleTickBox>
      )}
      <p>
        {!prefs
          ? "You can change who sees your milestones in Sharing and privacy."
          : // The youngest students share with followers only, whatever their stored setting says.
            prefs.young || prefs.audience === "followers"
            ? "Only people who follow you will see this."
            : "Everyone in Circle will see this."}
      </p>
      <div className="flex gap-2">
        <Action busy={isSharing && "Sharing"} onClick={send}>
          Share
        </Action>
        <Action kind="quiet" onClick={decline}>
          Not now
        </Action>
      </div>
      <Link to={circleHref.privacy} className="link">
        Sharing and privacy
      </Link>
    </div>
  );
}

interface PreviewProps {
  name: string;
  milestone: ShareOffer["milestone"];
}

/** Shows the card as it will appear in other students' feeds. */
function Preview({ name, milestone }: PreviewProps) {
  const line = milestoneLine(milestone);
  const score = milestone.score === null ? "" : `, ${milestone.score} percent`;
  return (
    <div role="img" aria-label={`Others will see: ${line}${score}`} className="card grid w-full gap-3">
      <p className="strong flex items-center gap-3.5">
        <Face person={{ name, official: false }} /> {name}
      </p>
      <MilestoneArt m={milestone}>{line}</MilestoneArt>
    </div>
  );
}
