import { hookOf } from "../use-plain-store.ts";
import { installJobs } from "./install-jobs.ts";

export const useInstallJobs = hookOf(installJobs);
