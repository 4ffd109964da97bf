import { randomUUID } from "node:crypto";
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import * as z from "zod";
import { APP_NAME } from "#common/settings.ts";
import { members } from "../contract.ts";
import { type Application, serve } from "./application.ts";
import { isSafeExternalUrl } from "./url-safety.ts";

const textFile = z.object({
  data: z.string().optional(),
  defaultName: z.string().default("backup.json"),
  filters: z
    .array(z.object({ name: z.string(), extensions: z.array(z.string()) }))
    .default([{ name: "JSON", extensions: ["json"] }]),
});

const notification = z.object({ title: z.string().optional(), body: z.string().default("") });

/** Files, clipboard, links and notifications for pages, which have no access to the system. */
export function registerDesktopServices({ shell, log, userData, version }: Application) {
  const { services } = shell;
  const deviceId = deviceIdOf(services.machineId, join(userData, ".device-id"));

  serve(shell, members.getDeviceId, deviceId);
  serve(shell, members.getUserDataPath, () => userData);
  serve(shell, members.getAppVersion, () => version);

  serve(shell, members.saveFile, async (options) => {
    const { data: content, ...proposal } = checked(textFile, options);
    if (content === undefined) throw new Error("There is nothing to save.");
    return services.saveFile({ ...proposal, content });
  });
  serve(shell, members.openExternal, async (wanted) => {
    const url = String(wanted);
    if (isSafeExternalUrl(url)) {
      await services.openExternal(url);
      return true;
    }
    log.warn("[open-external] refused:", url.slice(0, 200));
    return false;
  });

  serve(shell, members.clipboardReadText, () => services.clipboard.read());
  serve(shell, members.clipboardWriteText, async (text) => {
    await services.clipboard.write(String(text ?? ""));
    return true;
  });

  serve(shell, members.notify, (options) => {
    const { title, body } = checked(notification, options);
    return services.notify(title || APP_NAME, body);
  });
}

/** Validates options. The validator's own message would be a JSON list. */
function checked<Shape extends z.ZodType>(shape: Shape, options: unknown) {
  const { data, error } = shape.safeParse(options ?? {});
  if (error) throw new Error(error.issues.map(({ message }) => message).join("; "));
  return data as z.output<Shape>;
}

/** Returns the computer's identifier, or a stored random one if it has none. */
function deviceIdOf(machineId: () => Promise<string>, file: string) {
  let known: string | undefined;
  return async () => {
    known ??= (await machineId().catch(() => "")) || readId(file) || newId(file);
    return known;
  };
}

function newId(file: string) {
  const id = randomUUID();
  writeFileSync(file, id);
  return id;
}

function readId(file: string) {
  try {
    return readFileSync(file, "utf8").trim();
  } catch {
    return "";
  }
}
