import { Lock } from "lucide-react";
import { Group, Row, Screen, Section } from "~/components/page-kit.tsx";
import { openHubs } from "~/lib/circle/hub-lists.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { useHubs } from "~/lib/circle/use-circle.ts";
import { Load } from "../load.tsx";
import { CircleHubRow } from "./hub-row.tsx";

export function CircleHubsScreen() {
  const { data: hubs, error, refetch } = useHubs();
  return (
    <Screen title="Subjects and exams" back={circleHref.home}>
      {hubs ? (
        <div className="gap-6 md:columns-2">
          {openHubs(hubs).map(({ heading, hubs }) => (
            <Section key={heading} title={heading} className="break-inside-avoid">
              <Group>
                {hubs.map((hub) => (
                  <CircleHubRow key={hub.slug} hub={hub} />
                ))}
              </Group>
            </Section>
          ))}
          <Section title="Study groups" className="break-inside-avoid">
            <Group>
              <Row
                icon={Lock}
                title="Study groups"
                subtitle="Small and private, by invitation"
                href={circleHref.groups}
              />
            </Group>
          </Section>
        </div>
      ) : (
        <Load error={error} retry={() => void refetch()} />
      )}
    </Screen>
  );
}
