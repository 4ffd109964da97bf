// biome-ignore lint/style/noRestrictedImports: this file gives the router's link its narrower type
import { type LinkProps, Link as RouterLink } from "react-router";
import type { PagePath } from "~/lib/navigation/pages.ts";

/** The router's link, limited to the paths of existing pages. */
export const Link = (props: Omit<LinkProps, "to"> & { to: PagePath }) => <RouterLink {...props} />;
