import { CircleCheck, Info, TriangleAlert, X } from "lucide-react";
import { Toaster as Primitive, toast } from "sonner";
import { tellThrough } from "~/lib/tell.ts";
import { Spinner } from "./spinner.tsx";

const icons = {
  success: <CircleCheck size={20} className="text-success" />,
  info: <Info size={20} className="text-primary" />,
  warning: <TriangleAlert size={20} className="text-warning" />,
  error: <TriangleAlert size={20} className="text-destructive" />,
  loading: <Spinner size={20} />,
  close: <X size={16} />,
};

tellThrough((tone, message, { durationMs: duration, id } = {}) => {
  const send = tone === "plain" ? toast : toast[tone];
  send(message, { duration, id });
}, closeMessage);

function closeMessage(message: string) {
  for (const shown of toast.getToasts())
    if ("title" in shown && shown.title === message) toast.dismiss(shown.id);
}

/** Renders the messages sent with `tell`. */
export const Toaster = () => (
  <Primitive
    position="bottom-right"
    // Pages with a bar at the bottom set its height in this variable, so that messages don't cover its buttons.
    offset={{ bottom: "calc(24px + var(--bottom-bar, 0px))" }}
    closeButton
    icons={icons}
    toastOptions={{
      unstyled: true,
      classNames: { toast: "toast", description: "note", actionButton: "action compact" },
    }}
  />
);
