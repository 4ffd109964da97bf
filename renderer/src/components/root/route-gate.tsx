import { type PropsWithChildren, useEffect, useState } from "react";
import { useLocation } from "react-router";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { redirectFor } from "~/lib/root/route-gate.ts";
import { BootSplash } from "./boot-splash.tsx";

/** Redirects students who may not see the current page. The splash screen shows only before the first page. */
export function RouteGate({ children }: PropsWithChildren) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [isShown, setShown] = useState(false);

  useEffect(() => {
    const instead = redirectFor(pathname);
    if (instead) navigate(instead, { replace: true });
    else setShown(true);
  }, [pathname, navigate]);

  return isShown ? children : <BootSplash />;
}
