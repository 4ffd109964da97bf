import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";

/** Follows every install and removal, also of a page that the student has left. */
export const useSubjectNames = () => getInstalledSubjectNames(useStored(stored.userStats));
