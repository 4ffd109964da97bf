import { bridge } from "../bridge.ts";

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
    return await copied(text);
  } catch (failure) {
    const reason = failure instanceof DOMException ? failure.name : "";
    if (reason === "AbortError") return "dismissed";
    // The sheet opens only within seconds of the student's press, which a slow answer of the server uses up.
    return reason === "NotAllowedError" ? copied(text) : "failed";
  }
}

const copied = (text: string) =>
  copyText(text).then(
    () => "copied" as const,
    () => "failed" as const,
  );

export async function copyText(text: string) {
  const { clipboardWriteText } = bridge() ?? {};
  await (clipboardWriteText ? clipboardWriteText(text) : navigator.clipboard.writeText(text));
}
