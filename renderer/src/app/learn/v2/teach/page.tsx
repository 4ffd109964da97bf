import { TeachScreen } from "~/components/explainer/teach-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function TeachPage() {
  return <TeachScreen key={useArrival()} />;
}
