import { ChevronDown, Plus } from "lucide-react";
import { useEffect, useState } from "react";
import { endPeeks, takePeek } from "~/lib/learn/subject-peek.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";

interface SubjectSwitcherProps {
  subject: string;
  subjects: string[];
  /** Opens the list of subjects. */
  onOpen: () => void;
}

const PEEK_FROM_MS = 700;
const PEEK_TO_MS = 3100;

/** The page's heading with the subject, which opens the list of subjects. */
export function SubjectSwitcher({ subject, subjects, onOpen }: SubjectSwitcherProps) {
  const navigate = useNavigate();
  const count = subjects.length;
  const hasChoice = count > 1;
  const isPeeking = usePeek(hasChoice);
  const next = subjects[(subjects.indexOf(subject) + 1) % count];
  const Icon = hasChoice ? ChevronDown : Plus;
  const press = matchMedia("(pointer: coarse)").matches ? "tap" : "click";

  function open() {
    endPeeks();
    if (hasChoice) onOpen();
    else navigate(pathTo("subject-manager"));
  }

  return (
    <h1>
      <button
        type="button"
        className="subject-switcher"
        data-peeking={isPeeking || undefined}
        aria-label={`${subject}. ${hasChoice ? `${count} subjects. Change subject` : "Add another subject"}`}
        onClick={open}
      >
        <span className="min-w-0 flex-1">
          <span className="note block">
            {hasChoice ? `${count} subjects, ${press} to change` : "Your subject"}
          </span>
          <span className="subject-names">
            <span>{subject}</span>
            {hasChoice && <span className="next">{next}</span>}
          </span>
        </span>
        <span className="icon-button edge">
          <Icon size={20} />
        </span>
      </button>
    </h1>
  );
}

/** On the first visits, briefly shows another subject's name as a hint. */
function usePeek(hasChoice: boolean) {
  const isLearned = useStored(stored.subjectPeek).used === true;
  const mayPeek = hasChoice && !isLearned;
  const [isPeeking, setPeeking] = useState(false);
  useEffect(() => {
    if (!mayPeek || !takePeek()) return;
    const timers = [
      setTimeout(() => setPeeking(true), PEEK_FROM_MS),
      setTimeout(() => setPeeking(false), PEEK_TO_MS),
    ];
    return () => {
      for (const timer of timers) clearTimeout(timer);
    };
  }, [mayPeek]);
  return isPeeking && mayPeek;
}
