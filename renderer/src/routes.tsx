import type { ComponentType } from "react";
import { type Location, Outlet, type RouteObject, ScrollRestoration, useRouteError } from "react-router";
import { ExperienceGate } from "./components/experience-gate.tsx";
import { BootSplash } from "./components/root/boot-splash.tsx";
import { Providers } from "./components/root/providers.tsx";
import { type PageRow, pageAt, pathTo } from "./lib/navigation/pages.ts";
import { Frame } from "./x/shell/frame.tsx";

/** Each `app/<name>/page.tsx` is a page. It is loaded when it is first opened. */
const screens = import.meta.glob<{ default: ComponentType }>("./app/**/page.tsx");

const pages = Object.entries(screens).map(([file, load]) => {
  const path = file.slice("./app".length, -"/page.tsx".length) || "/";
  const page = pageAt(path);
  if (!page) throw new Error(`${path} has no row in lib/navigation/pages.ts.`);
  const route: RouteObject = {
    path,
    lazy: async () => {
      const { default: Screen } = await load();
      return { Component: page.gate ? gated(Screen, page.gate) : Screen };
    },
  };
  return { route, isFramed: page.rail !== undefined };
});

type Gate = NonNullable<PageRow["gate"]>;

const gated =
  (Screen: ComponentType, { fallback, ...rule }: Gate) =>
  () => (
    <ExperienceGate {...rule} fallback={pathTo(fallback)}>
      <Screen />
    </ExperienceGate>
  );

const notFound: RouteObject = {
  path: "*",
  lazy: async () => ({ Component: (await import("./x/shell/not-found.tsx")).NotFoundScreen }),
};

/** The frame stays mounted while the student moves between its pages. */
const frame: RouteObject = {
  element: <Frame />,
  children: [...pages.filter(({ isFramed }) => isFramed).map(({ route }) => route), notFound],
};

/** Shows all controls for developers; only on the development server. */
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
        children: [frame, ...pages.filter(({ isFramed }) => !isFramed).map(({ route }) => route)],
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

/** All first entries have the same key, so their scroll positions are stored by URL. */
const placeInHistory = ({ key, pathname, search }: Location) => (key === "default" ? pathname + search : key);

/** Throws the router's error to the error boundary. */
function Failure(): never {
  throw useRouteError();
}
