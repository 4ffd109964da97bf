import { bridge } from "../bridge.ts";

/** Opens the system's share dialog or, if there is none, copies the text. Only copying needs a message. */
export async function shareText(
  text: string,
  /** Used by share targets that support it. */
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
    // The dialog may only open within seconds of the press, which a slow response can exceed.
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
