import { GraduationCap, Layers, Lightbulb, Pencil, Play, RefreshCw } from "lucide-react";
import { IconButton } from "~/components/icon-button.tsx";
import { Group, PageRow, Row, Screen, Section } from "~/components/page-kit.tsx";
import { TooltipProvider } from "~/components/tooltip.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { AppShell } from "~/x/shell/app-shell.tsx";

/** An example screen for testing window widths. */
export default function KitScreen() {
  return (
    <TooltipProvider delayDuration={200}>
      <AppShell activePage="learn">
        <Screen
          title="Chemistry"
          subtitle="Past questions, with lessons to learn from below."
          back={pathTo("learn")}
          actions={<IconButton icon={Pencil} label="Edit" />}
          rail={
            <>
              <Section title="Continue">
                <Group>
                  <Row
                    icon={Play}
                    title="Electrolysis of brine"
                    subtitle="Step 4 of 9: What collects at the anode"
                    href={pathTo("learn")}
                  />
                  <Row
                    icon={Play}
                    title="Moles and molar mass"
                    subtitle="Step 2 of 8: Counting by weighing"
                    href={pathTo("learn")}
                  />
                </Group>
              </Section>
              <Group>
                <Row
                  icon={RefreshCw}
                  title="Review"
                  subtitle="6 things are due before you forget them"
                  href={pathTo("learn")}
                />
              </Group>
            </>
          }
        >
          <PageRow
            first
            icon={GraduationCap}
            title="Lessons"
            what="Guided lessons"
            href={pathTo("lessons")}
          />
          <PageRow icon={Layers} title="Flashcards" what="Every lesson's cards" href={pathTo("flashcards")} />
          <PageRow icon={Lightbulb} title="Explain a topic" what="Step by step" href={pathTo("explainer")} />
        </Screen>
      </AppShell>
    </TooltipProvider>
  );
}
