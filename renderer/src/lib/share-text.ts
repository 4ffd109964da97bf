import { bridge } from "./bridge.ts";

/** Through the system's share sheet or, where there is none, the clipboard: only then is there something to say. */
export async function shareText(
  text: string,
  /** Goes along to those that can take it. */
  beside: { title?: string; url?: string } = {},
): Promise<"shared" | "copied" | "dismissed" | "failed"> {
  try {
    if (typeof navigator.share === "function") {
      await navigator.share({ ...beside, text });
      return "shared";
    }
    await copyText(text);
    return "copied";
  } catch (failure) {
    return failure instanceof DOMException && failure.name === "AbortError" ? "dismissed" : "failed";
  }
}

export async function copyText(text: string) {
  const { clipboardWriteText } = bridge() ?? {};
  await (clipboardWriteText ? clipboardWriteText(text) : navigator.clipboard.writeText(text));
}
