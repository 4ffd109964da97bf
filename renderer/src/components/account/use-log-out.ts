import { useConfirm } from "~/components/use-confirm.tsx";
import { signOut } from "~/lib/account/sign-out.ts";
import { beforeSigningOut } from "~/lib/home/sync-view.ts";

/** Asks for confirmation in `dialog`, then signs the student out on this computer. */
export function useLogOut() {
  const { confirm, dialog } = useConfirm();

  async function logOut() {
    const isSure = await confirm({
      title: "Log out of Vazuzevu?",
      description: beforeSigningOut(),
      confirmLabel: "Log out",
    });
    if (isSure) signOut();
  }
  return { logOut, dialog };
}
