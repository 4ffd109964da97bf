import { MonitorPlay } from "lucide-react";
import { useEffect, useState } from "react";
import { VIDEO_SITE } from "#common/settings.ts";
import { Action } from "~/components/action.tsx";
import { ErrorState } from "~/components/page-layout.tsx";
import { isWebAddress, toEmbedUrl } from "~/lib/library/embed-url.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { useOnline } from "~/lib/use-sync-store.ts";

/** A video player. Use the video's id as the React key. */
export function VideoEmbed({ url, title }: { url: string; title: string }) {
  const address = toEmbedUrl(url);
  const [failure, setFailure] = useState<"refused" | "unreachable" | null>(
    isWebAddress(address) ? null : "refused",
  );
  const isOnline = useOnline();
  const [wasOnline, setWasOnline] = useState(isOnline);
  // A video that has started keeps playing from its buffer after the connection is lost.
  if (isOnline && !wasOnline) setWasOnline(true);

  if (!wasOnline) return <ErrorState offline className="video-frame" />;
  if (failure === "refused") return <CannotPlay url={url} />;
  if (failure === "unreachable") {
    return (
      <ErrorState
        description="The video site can't be reached. Check your internet and try again."
        onRetry={() => setFailure(null)}
        className="video-frame"
      />
    );
  }
  return (
    <>
      <FrameWatch onFailure={setFailure} />
      <iframe
        src={address}
        title={title}
        onError={() => setFailure("refused")}
        allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; fullscreen"
        allowFullScreen
        referrerPolicy="strict-origin-when-cross-origin"
        className="video-frame"
      />
    </>
  );
}

/**
 * Detects that an embedded video failed to load, which browsers don't report: listens for violations of the content
 * security policy and requests the video site's icon, which also fails on Wi-Fi without data.
 */
function FrameWatch({ onFailure }: { onFailure: (failure: "refused" | "unreachable") => void }) {
  useEffect(() => {
    const onRefusal = ({ effectiveDirective }: SecurityPolicyViolationEvent) => {
      if (effectiveDirective === "frame-src") onFailure("refused");
    };
    document.addEventListener("securitypolicyviolation", onRefusal);
    return () => document.removeEventListener("securitypolicyviolation", onRefusal);
  });
  return (
    <img
      hidden
      alt=""
      src={`${VIDEO_SITE.embedOrigin}/favicon.ico`}
      onError={() => onFailure("unreachable")}
    />
  );
}

const CannotPlay = ({ url }: { url: string }) => (
  <div role="alert" className="panel video-frame">
    <MonitorPlay size={28} />
    <h2 className="lead">This video can't play here</h2>
    <p>Its owner has restricted embedding. You can still watch it in your browser.</p>
    <Action kind="secondary" className="mt-2.5" onClick={() => openOutside(url)}>
      Watch in browser
    </Action>
  </div>
);
