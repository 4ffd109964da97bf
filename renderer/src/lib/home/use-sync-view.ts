import { useSyncExternalStore } from "react";
import { events } from "../events.ts";
import { syncProgress } from "../practice/history/sync-status.ts";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";
import { useSyncStore } from "../use-sync-store.ts";
import { syncViewOf } from "./sync-view.ts";

export const useSyncView = () =>
  syncViewOf(
    useSyncStore(),
    useStored(stored.questionReportOutbox),
    useStored(stored.profileOutbox),
    useSyncExternalStore(events.syncStatus.on, syncProgress),
  );
