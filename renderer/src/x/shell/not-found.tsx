import { Compass } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { EmptyState, Page } from "~/components/page-layout.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

/** Shown for an unknown URL. */
export const NotFoundScreen = () => (
  <Page width="reading">
    <EmptyState
      icon={Compass}
      title="This page isn't here"
      description="It may have moved in an update. Your work is safe. Press Ctrl+K to search for what you were looking for."
      action={<Action href={pathTo("home")}>Go to Home</Action>}
    />
  </Page>
);
