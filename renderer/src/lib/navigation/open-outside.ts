import { bridge } from "../bridge.ts";

/** Opens a web page or an email to be written, in the student's own programs. */
export function openOutside(address: string) {
  const openExternal = bridge()?.openExternal;
  if (openExternal) void openExternal(address);
  else window.open(address, "_blank", "noopener,noreferrer");
}
