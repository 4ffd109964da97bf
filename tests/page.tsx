import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, render } from "@testing-library/react";
import type { ReactElement } from "react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { UnfinishedTestDialog } from "~/components/practice/unfinished-test-dialog.tsx";
import { TooltipProvider } from "~/components/tooltip.tsx";

/** Renders a component with the providers that every page has. */
export function renderPage(element: ReactElement, { path = "/" } = {}) {
  const withDialog = (
    <>
      {element}
      <UnfinishedTestDialog />
    </>
  );
  const router = createMemoryRouter([{ path: "*", element: withDialog }], {
    initialEntries: ["/before", path],
  });
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  const page = render(
    <QueryClientProvider client={client}>
      <TooltipProvider>
        <RouterProvider router={router} />
      </TooltipProvider>
    </QueryClientProvider>,
  );
  return {
    ...page,
    /** The page's query cache. */
    client,
    /** Returns the current path with its query. */
    address: () => router.state.location.pathname + router.state.location.search,
    goBack: () => act(async () => router.navigate(-1)),
  };
}
