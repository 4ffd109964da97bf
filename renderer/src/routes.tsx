import type { ComponentType } from "react";
import { Outlet, type RouteObject, ScrollRestoration, useRouteError } from "react-router";
import { BootSplash } from "./components/root/boot-splash.tsx";
import { Providers } from "./components/root/providers.tsx";

/** Every `app/<route>/page.tsx` is a route; its default export is the page, loaded when it is first opened. */
const pages = import.meta.glob<{ default: ComponentType }>("./app/**/page.tsx");

export const routes: RouteObject[] = [
  {
    element: <RootLayout />,
    hydrateFallbackElement: <BootSplash />,
    children: [
      {
        errorElement: <Failure />,
        children: Object.entries(pages).map(([file, load]) => ({
          path: file.slice("./app".length, -"/page.tsx".length) || "/",
          lazy: async () => ({ Component: (await load()).default }),
        })),
      },
      {
        path: "*",
        lazy: async () => ({ Component: (await import("./x/shell/not-found.tsx")).NotFoundScreen }),
      },
    ],
  },
  ...(import.meta.env.DEV
    ? [{ path: "/kit", lazy: async () => ({ Component: (await import("./kit/page.tsx")).default }) }]
    : []),
];

function RootLayout() {
  return (
    <Providers>
      <ScrollRestoration />
      <Outlet />
    </Providers>
  );
}

/** Hands what the router has caught on to the error screen of the providers. */
function Failure(): never {
  throw useRouteError();
}
