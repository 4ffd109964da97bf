import { stored } from "../storage/stored.ts";

/** For every change that the Circle home shows: it then asks the server again when the student comes back to it. */
export const touchCircle = () => stored.circleChanged.keep("1");

/** Whether something was changed since the last time this was asked. */
export function takeChange() {
  const isChanged = stored.circleChanged.read() !== "";
  if (isChanged) stored.circleChanged.remove();
  return isChanged;
}
