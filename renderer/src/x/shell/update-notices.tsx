import { RefreshCw } from "lucide-react";
import { useEffect } from "react";
import { toast } from "sonner";
import { DOWNLOAD_PAGE, PRODUCT_DOMAIN } from "#common/settings.ts";
import { howToReplace } from "~/lib/account/check-for-updates.ts";
import { bridge } from "~/lib/bridge.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { stored } from "~/lib/storage/stored.ts";

/** Shows messages about new versions. Each one replaces the previous one. */
export function UpdateNotices() {
  useEffect(() => {
    const updates = bridge()?.updates;
    const ends = [
      updates?.onUpdateReady(({ version }) => {
        toast(version ? `Update ready (v${version})` : "Update ready", {
          ...notice,
          description: "Vazuzevu will close for a moment and reopen on the new version. Your work is saved.",
          action: {
            label: "Restart now",
            onClick(click) {
              // The notice stays until the window closes. Otherwise, its end would also close the one about a failure.
              click.preventDefault();
              install();
            },
          },
          cancel: { label: "When I close", onClick: () => {} },
        });
      }),
      updates?.onUpdateManual(({ version, lockedFolder }) => {
        // Told once for each version: often, none of the computer's students can change the folder.
        if (lockedFolder && version === stored.announcedVersion.read()) return;
        if (lockedFolder) stored.announcedVersion.write(version);
        toast(`Vazuzevu ${version ? `v${version} ` : ""}is available`, {
          ...notice,
          description: `${howToReplace(PRODUCT_DOMAIN, lockedFolder)} Your progress is kept.`,
          action: { label: "Download", onClick: install },
          cancel: { label: "Later", onClick: () => {} },
        });
      }),
      updates?.onUpdateError(({ missingMB }) => {
        toast.error("The update could not be installed", {
          ...notice,
          icon: undefined,
          description: missingMB
            ? `This computer's disk is too full. Delete files that you no longer need, at least ${missingMB} MB, then open Vazuzevu again.`
            : `Download the latest version from ${PRODUCT_DOMAIN} and install it over this one. Your progress is kept.`,
          action: missingMB ? undefined : { label: "Download", onClick: () => openOutside(DOWNLOAD_PAGE) },
          // Removes the second button, which the previous message may have had.
          cancel: undefined,
        });
      }),
    ];
    return () => {
      for (const end of ends) end?.();
    };
  }, []);
  return null;
}

const notice = {
  id: "update",
  duration: Number.POSITIVE_INFINITY,
  icon: <RefreshCw size={20} />,
  classNames: { actionButton: "primary", cancelButton: "action secondary compact" },
};

/** Installs the update. On systems where the application can't update itself, opens the download page instead. */
const install = () => void bridge()?.updates.restartAndInstall();
