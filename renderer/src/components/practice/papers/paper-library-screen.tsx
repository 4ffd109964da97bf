import { Page, PageHeader } from "~/components/page-layout.tsx";
import { pathTo } from "~/lib/pages.ts";
import type { PaperRequest } from "~/lib/practice/papers/use-paper-library.ts";
import { PaperLibrary } from "./paper-library.tsx";

export const PaperLibraryScreen = ({ request }: { request: PaperRequest }) => (
  <Page width="wide">
    <PageHeader
      title="Take a past paper"
      description="Pick an exam and a year, then sit it or prepare with it."
      back={pathTo("tests")}
      backLabel="Back to Tests"
    />
    <div className="library">
      <PaperLibrary initial={request} />
    </div>
  </Page>
);
