import { useSearchParams } from "react-router";
import { PaperSitScreen } from "~/components/practice/papers/paper-sit-screen.tsx";

export default function PaperSitPage() {
  const [query] = useSearchParams();
  const asked = (name: string) => query.get(name) ?? "";
  return (
    <PaperSitScreen
      key={query.toString()}
      subject={asked("subject")}
      examBody={asked("examBody")}
      year={asked("year")}
      paper={asked("paper") || "2"}
    />
  );
}
