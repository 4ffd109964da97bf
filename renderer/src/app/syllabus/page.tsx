import { useSearchParams } from "react-router";
import { ExperienceSwitch } from "~/components/experience-gate.tsx";
import { InstalledSyllabus } from "~/components/syllabus/installed-syllabus.tsx";
import { SyllabusOutline } from "~/components/syllabus/syllabus-outline.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function SyllabusPage() {
  const arrival = useArrival();
  const [address] = useSearchParams();
  // The official outline has no progress to filter by.
  if (address.has("filter")) return <InstalledSyllabus key={arrival} />;
  return (
    <ExperienceSwitch
      flag="learn_v2_enabled"
      or="learn_hub_v2_enabled"
      legacy={<InstalledSyllabus key={arrival} />}
    >
      <SyllabusOutline key={arrival} />
    </ExperienceSwitch>
  );
}
