import { useSearchParams } from "react-router";
import { ExperienceSwitch } from "~/components/experience-gate.tsx";
import { InstalledSyllabus } from "~/components/syllabus/installed-syllabus.tsx";
import { SyllabusOutline } from "~/components/syllabus/syllabus-outline.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function SyllabusPage() {
  const arrival = useArrival();
  const [address] = useSearchParams();
  // Both name installed topics; the official outline words them otherwise and has no progress.
  if (address.has("filter") || address.has("topic")) return <InstalledSyllabus key={arrival} />;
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
