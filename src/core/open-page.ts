import { addressOf } from "./address.ts";

/** Leaves for another page: `openPage("waitlist", { stage })` */
export const openPage = (...to: Parameters<typeof addressOf>) => location.assign(addressOf(...to));
