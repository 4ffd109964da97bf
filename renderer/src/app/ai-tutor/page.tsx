import { TutorScreen } from "~/components/tutor/tutor-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function TutorPage() {
  return <TutorScreen key={useArrival()} />;
}
