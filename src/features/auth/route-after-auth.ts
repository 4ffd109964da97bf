import { stored } from "~/lib/storage/stored.ts";
import { openPage } from "../../core/open-page.ts";

/** Who signs in to an account isn't asked to set anything up. */
export function routeAfterAuth() {
  if (!stored.setupComplete.read()) stored.setupComplete.keep("1");
  openPage("home");
}
