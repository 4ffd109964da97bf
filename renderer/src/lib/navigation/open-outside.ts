import { bridge } from "../bridge.ts";

/** Opens a web page or a mailto link outside the application. */
export function openOutside(address: string) {
  const openExternal = bridge()?.openExternal;
  if (openExternal) void openExternal(address);
  else window.open(address, "_blank", "noopener,noreferrer");
}
