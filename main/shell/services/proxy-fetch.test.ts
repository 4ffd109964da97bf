import { expect, test } from "vitest";
import { fromRegistry, fromScutil } from "./proxy-fetch.ts";

const registry = (enabled: number, server: string) => `
HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\Internet Settings
    ProxyEnable    REG_DWORD    0x${enabled}
    ProxyServer    REG_SZ    ${server}
    ProxyOverride    REG_SZ    *.school.ng;<local>
`;
const noProxy = "*.school.ng,localhost,127.0.0.1";
const everything = "http://proxy:8080";

test.each([
  [
    "one for everything",
    registry(1, "proxy:8080"),
    { httpProxy: everything, httpsProxy: everything, noProxy },
  ],
  [
    "one for each protocol",
    registry(1, "http=a:80;https=b:81"),
    { httpProxy: "http://a:80", httpsProxy: "http://b:81", noProxy },
  ],
  ["one that is switched off", registry(0, "proxy:8080"), {}],
  ["none", "", {}],
])("the proxy of Windows: %s", (_case, listing, settings) => {
  expect(fromRegistry(listing)).toEqual(settings);
});

test("the proxy of macOS counts for the protocols that it is switched on for", () => {
  const listing = `<dictionary> {
  ExceptionsList : <array> {
    0 : *.local
    1 : 169.254/16
  }
  HTTPEnable : 0
  HTTPPort : 80
  HTTPProxy : old
  HTTPSEnable : 1
  HTTPSPort : 8080
  HTTPSProxy : proxy
}`;
  expect(fromScutil(listing)).toEqual({ httpsProxy: everything, noProxy: "*.local,169.254/16" });
});
