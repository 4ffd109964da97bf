import { useConfirm } from "~/components/use-confirm.tsx";
import { signOut } from "~/lib/account/sign-out.ts";

/** Ends the session on this computer once the student has confirmed it in the `dialog`. */
export function useLogOut() {
  const { confirm, dialog } = useConfirm();

  async function logOut() {
    const isSure = await confirm({
      title: "Log out of Vazuzevu?",
      description: "Your downloaded subjects and your progress stay on this computer.",
      confirmLabel: "Log out",
    });
    if (isSure) signOut();
  }
  return { logOut, dialog };
}
