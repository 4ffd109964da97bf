import { addressOf } from "./address.ts";

/** Navigates to a page: `openPage("waitlist", { stage })` */
export const openPage = (...to: Parameters<typeof addressOf>) => location.assign(addressOf(...to));
