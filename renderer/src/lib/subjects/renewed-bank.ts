import type { VazuzevuBridge } from "../../../../main/contract.ts";
import { bridge } from "../bridge.ts";
import { stored } from "../storage/stored.ts";
import { beginContentSyncAnew } from "./content-sync.ts";
import { runContentSync } from "./content-sync-runner.ts";
import { loadVersions, saveVersions } from "./versions.ts";

/**
 * After damage the question bank begins anew, with the copies that ship. What was known of its content then
 * no longer holds: the newest packages are offered again, and all that the content sync had brought comes anew.
 */
export function followRenewedBank() {
  const main = bridge();
  if (!main) return;
  // A bank that can't be asked now is asked by the next page.
  const follow = () => void compare(main).catch(() => {});
  follow();
  return main.db.onRenewed(follow);
}

async function compare({ db, query }: VazuzevuBridge) {
  const renewedAt = await db.renewedAt();
  if (!renewedAt || stored.bankRenewedAt.read() === renewedAt) return;
  const here = await query.listInstalledSubjects();
  const versions = Object.entries(loadVersions()).filter(([slug]) => here.includes(slug));
  const asShipped = { version: "bundled", source: "bundle" } as const;
  saveVersions(Object.fromEntries(versions.map(([slug, record]) => [slug, { ...record, ...asShipped }])));
  stored.bankRenewedAt.keep(renewedAt);
  beginContentSyncAnew();
  void runContentSync();
}
