import { getInstalledSubjectNames } from "../account/user-stats.ts";
import { stored } from "../storage/stored.ts";
import { useStored } from "../storage/use-stored.ts";

/** Updates after each install and removal, also those that another page has started. */
export const useSubjectNames = () => getInstalledSubjectNames(useStored(stored.userStats));
