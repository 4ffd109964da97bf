import type { ComponentType } from "react";
import { type Location, Outlet, type RouteObject, ScrollRestoration, useRouteError } from "react-router";
import { BootSplash } from "./components/root/boot-splash.tsx";
import { Providers } from "./components/root/providers.tsx";

/** Every `app/<route>/page.tsx` is a route; its default export is the page, loaded when it is first opened. */
const pages = import.meta.glob<{ default: ComponentType }>("./app/**/page.tsx");

const notFound: RouteObject = {
  path: "*",
  lazy: async () => ({ Component: (await import("./x/shell/not-found.tsx")).NotFoundScreen }),
};

/** Every control in every state, for people who build screens; only the development server has it. */
const kit: RouteObject = {
  path: "/kit",
  hydrateFallbackElement: <BootSplash />,
  children: [
    { index: true, lazy: async () => ({ Component: (await import("./kit/page.tsx")).default }) },
    { path: "screen", lazy: async () => ({ Component: (await import("./kit/screen.tsx")).default }) },
  ],
};

export const routes: RouteObject[] = [
  {
    element: <RootLayout />,
    hydrateFallbackElement: <BootSplash />,
    children: [
      {
        errorElement: <Failure />,
        children: [
          ...Object.entries(pages).map(([file, load]) => ({
            path: file.slice("./app".length, -"/page.tsx".length) || "/",
            lazy: async () => ({ Component: (await load()).default }),
          })),
          notFound,
        ],
      },
    ],
  },
  ...(import.meta.env.DEV ? [kit] : []),
];

function RootLayout() {
  return (
    <Providers>
      <ScrollRestoration getKey={placeInHistory} />
      <Outlet />
    </Providers>
  );
}

/** Every page that is loaded anew has the same key, and would begin where another one was scrolled to. */
const placeInHistory = ({ key, pathname, search }: Location) => (key === "default" ? pathname + search : key);

/** Hands what the router has caught on to the error screen of the providers. */
function Failure(): never {
  throw useRouteError();
}
