import { parseUrl } from "#common/parse-url.ts";
import { VIDEO_SITE } from "#common/settings.ts";

/** Converts a video link to its embed URL; unknown links are returned unchanged. */
export function toEmbedUrl(link: string) {
  const trimmed = link.trim();
  const address = parseUrl(trimmed);
  if (!address) return trimmed;
  const { hostname, pathname, search, searchParams } = address;
  const host = hostname.replace(/^www\./, "");
  const embed = (id: string) => `${VIDEO_SITE.embedOrigin}/embed/${id}`;

  if (host === VIDEO_SITE.shortLinkHost)
    return pathname === "/" ? trimmed : embed(pathname.slice(1)) + search;
  const id = searchParams.get("v");
  if (!VIDEO_SITE.hosts.includes(host) || pathname.startsWith("/embed/") || !id) return trimmed;
  const start = searchParams.get("t") ?? searchParams.get("start");
  return embed(id) + (start ? `?start=${Number.parseInt(start, 10) || 0}` : "");
}

/** Only http and https links: others, such as `javascript:`, would run in the application. */
export const isWebAddress = (link: string) => ["http:", "https:"].includes(parseUrl(link)?.protocol ?? "");
