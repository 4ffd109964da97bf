import { ExperienceSwitch } from "~/components/experience-gate.tsx";
import { InstalledSyllabus } from "~/components/syllabus/installed-syllabus.tsx";
import { SyllabusOutline } from "~/components/syllabus/syllabus-outline.tsx";

export default function SyllabusPage() {
  return (
    <ExperienceSwitch flag="learn_v2_enabled" or="learn_hub_v2_enabled" legacy={<InstalledSyllabus />}>
      <SyllabusOutline />
    </ExperienceSwitch>
  );
}
