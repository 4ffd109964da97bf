import { SUPPORT_EMAIL } from "#common/settings.ts";
import { isTrial } from "../flags.ts";

/** Ends a sentence such as "Try again, or …". A trial has no support team. */
export const askSupport = () => (isTrial() ? "ask your teacher" : `email ${SUPPORT_EMAIL}`);
