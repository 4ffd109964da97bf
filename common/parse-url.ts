/** Returns undefined if the address is invalid. Replaces `URL.parse`, which browsers got only lately. */
export function parseUrl(address: string, base?: string) {
  try {
    return new URL(address, base);
  } catch {
    return undefined;
  }
}
