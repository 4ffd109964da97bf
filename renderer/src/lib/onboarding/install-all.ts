import { messageOf } from "#common/failure.ts";

export type Report = (percent: number, text: string) => void;

/** Rejects with a message if the subject can't be installed now. */
type Install = (name: string, onProgress: Report) => Promise<void>;

/** Installs subjects one after the other. Returns the names of those that failed. */
export async function installAll(
  subjects: string[],
  install: Install,
  onProgress: Report,
  unavailable = "unavailable — continuing…",
) {
  const share = 100 / subjects.length;
  const missing: string[] = [];
  for (const [position, name] of subjects.entries()) {
    try {
      await install(name, (percent, text) =>
        onProgress(Math.min((position + percent / 100) * share, 99), `${name}: ${text}`),
      );
    } catch (failure) {
      console.error(`Download failed for ${name}:`, messageOf(failure));
      missing.push(name);
      onProgress((position + 1) * share * 0.98, `${name} ${unavailable}`);
    }
  }
  return missing;
}

export const outcomeOf = (missing: string[]) =>
  missing.length === 0
    ? "All subjects installed!"
    : `Not installed yet: ${missing.join(", ")}. You can add them later in the Subject Manager.`;
