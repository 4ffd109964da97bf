import { bridge } from "./bridge.ts";

/** Through the system's share sheet or, where there is none, the clipboard: only then is there something to say. */
export async function shareText(text: string): Promise<"shared" | "copied" | "failed"> {
  try {
    if (typeof navigator.share === "function") {
      await navigator.share({ text });
      return "shared";
    }
    await copyText(text);
    return "copied";
  } catch {
    return "failed";
  }
}

export async function copyText(text: string) {
  const { clipboardWriteText } = bridge() ?? {};
  await (clipboardWriteText ? clipboardWriteText(text) : navigator.clipboard.writeText(text));
}
