import { execFile } from "node:child_process";
import { promisify } from "node:util";

interface ProxySettings {
  httpProxy?: string;
  httpsProxy?: string;
  noProxy?: string;
}

let connecting: Promise<typeof globalThis.fetch> | undefined;

/** `fetch` through the system's proxy, which many schools have. */
export const proxyFetch: typeof globalThis.fetch = async (...request) => {
  connecting ??= connectThroughProxy();
  return (await connecting)(...request);
};

async function connectThroughProxy() {
  const { EnvHttpProxyAgent, fetch } = await import("undici");
  const dispatcher = new EnvHttpProxyAgent(await systemProxy());
  const throughProxy = (input: string, init: object) => fetch(input, { ...init, dispatcher });
  return throughProxy as unknown as typeof globalThis.fetch;
}

/** On Linux the agent itself reads the proxy from environment variables. */
async function systemProxy(): Promise<ProxySettings> {
  const ask = (command: string, ...args: string[]) =>
    promisify(execFile)(command, args).then(
      ({ stdout }) => stdout,
      () => "",
    );
  if (process.platform === "win32") {
    const settings = "HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Internet Settings";
    return fromRegistry(await ask("reg", "query", settings));
  }
  if (process.platform === "darwin") return fromScutil(await ask("scutil", "--proxy"));
  return {};
}

/** Parses Windows' `ProxyServer` value: one address ("host:80") or one for each protocol ("http=host:80;https=…"). */
export function fromRegistry(listing: string): ProxySettings {
  const value = (name: string) => listing.match(new RegExp(`\\b${name}\\s+REG_\\w+\\s+(.+)`))?.[1]?.trim();
  const server = value("ProxyServer");
  if (!server || !/0x0*1$/.test(value("ProxyEnable") ?? "")) return {};
  const each = Object.fromEntries(server.split(";").map((part) => part.split("=")));
  const address = (protocol: string) => (server.includes("=") ? each[protocol] : server);
  return {
    httpProxy: asUrl(address("http")),
    httpsProxy: asUrl(address("https")),
    noProxy: value("ProxyOverride")?.replaceAll(";", ",").replace("<local>", "localhost,127.0.0.1"),
  };
}

export function fromScutil(listing: string): ProxySettings {
  const value = (name: string) => listing.match(new RegExp(`\\b${name} : (.+)`))?.[1]?.trim();
  const address = (protocol: string) =>
    value(`${protocol}Enable`) === "1"
      ? `${value(`${protocol}Proxy`)}:${value(`${protocol}Port`)}`
      : undefined;
  const exceptions = listing.match(/ExceptionsList : <array> \{([^}]*)\}/)?.[1] ?? "";
  return {
    httpProxy: asUrl(address("HTTP")),
    httpsProxy: asUrl(address("HTTPS")),
    noProxy: [...exceptions.matchAll(/\d+ : (.+)/g)].map(([, host]) => host?.trim()).join(",") || undefined,
  };
}

const asUrl = (address: string | undefined) =>
  address && (address.includes("://") ? address : `http://${address}`);
