import { isNetworkError } from "#common/failure.ts";
import { WEBSITE } from "#common/settings.ts";
import { whyUnreachable } from "../api/why-failed.ts";
import { bridge } from "../bridge.ts";

/** Checks for a newer version and returns a message for the student. */
export async function checkForUpdates() {
  const answer = await bridge()
    ?.updates.checkNow()
    .catch(() => null);
  const version = `Version ${answer?.version}`;
  switch (answer?.status) {
    case "ready":
      return `${version} is downloaded — restart Vazuzevu to use it.`;
    case "downloading":
      return `${version} is downloading. We will tell you when it is ready.`;
    case "manual":
      return `${version} is available. ${howToReplace(new URL(WEBSITE).host, answer?.lockedFolder)}`;
    case "current":
      return "You are on the latest version.";
    case "error":
      return `Could not check: ${isNetworkError(String(answer.error)) ? whyUnreachable(NO_CONNECTION) : answer.error}`;
    default:
      return "Automatic updates are not available in this build.";
  }
}

/** What the student does if this copy can't replace itself. */
export const howToReplace = (site: string, lockedFolder?: string) =>
  lockedFolder
    ? `This copy can't replace itself, because you can't replace files in its folder, ${lockedFolder}. Download the new version from ${site} and keep it in another folder.`
    : `Download it from ${site} and install it over this one.`;

const NO_CONNECTION = "no internet connection. Check your connection and try again.";
