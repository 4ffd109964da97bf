import { addressOf } from "../../../core/address.ts";
import { el, fill, icon } from "../../../core/element.ts";
import type { IconName } from "../../../core/icon-names.ts";
import { openPage } from "../../../core/open-page.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";

interface Method {
  label: string;
  badge?: string;
  description: string;
  icon: IconName;
  open: () => void;
}

const METHODS: Record<"email" | "phone", Method> = {
  email: {
    label: "Email",
    badge: "RECOMMENDED",
    description: "Sign in with your email address and password.",
    icon: "mail",
    open: () => openPage("login"),
  },
  phone: {
    label: "Phone",
    description: "Get a one-time code via SMS to your number.",
    icon: "smartphone",
    open: () => openPage("phoneOtp", { channel: "phone" }),
  },
};

const description = el("p", { className: "line method", ariaLive: "polite" });
const handleContinue = el("button", { className: "action primary" });
const tabs = Object.values(METHODS).map((method) => ({
  method,
  tab: el(
    "button",
    { onclick: () => selectMethod(method) },
    el("span", {}, method.label, method.badge && el("span", { className: "pill blue" }, method.badge)),
  ),
}));

showBesidePane(
  plainPane(),
  task(
    false,
    taskHeading(
      ["How do you want", el("br"), "to sign in?"],
      "Choose your preferred method. You can always change this later.",
    ),
    el(
      "div",
      { className: "segmented", role: "group", ariaLabel: "Sign-in method" },
      tabs.map(({ tab }) => tab),
    ),
    description,
    handleContinue,
    el(
      "p",
      { className: "quiet" },
      "New to Vazuzevu? ",
      el("a", { className: "link", href: addressOf("register") }, "Create an account"),
    ),
  ),
);
selectMethod(METHODS.email);

function selectMethod(chosen: Method) {
  for (const { method, tab } of tabs) tab.ariaPressed = String(method === chosen);
  fill(description, icon(chosen.icon), chosen.description);
  fill(handleContinue, `Continue with ${chosen.label}`);
  handleContinue.onclick = chosen.open;
}
