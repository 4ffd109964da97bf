import type { ReactNode } from "react";
import { BackButton } from "~/components/icon-button.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { StageHeader } from "./stage.tsx";

interface TeachFrameProps {
  subject: string;
  title: string;
  children?: ReactNode;
}

export const TeachFrame = ({ subject, title, children }: TeachFrameProps) => (
  <StageHeader
    back={<BackButton href={pathTo("learn/v2/explain", { subject })} />}
    eyebrow="Zorby explains"
    title={title}
  >
    {children}
  </StageHeader>
);
