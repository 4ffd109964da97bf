import clsx from "clsx";
import {
  BookOpenCheck,
  ChevronDown,
  ChevronRight,
  type LucideIcon,
  PenLine,
  SquareCheck,
  Thermometer,
  Timer,
} from "lucide-react";
import { FormError } from "~/components/field.tsx";
import { Link } from "~/components/link.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { Spinner } from "~/components/spinner.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import {
  examMinutes,
  type PaperCatalogEntry,
  type PaperCatalogYear,
} from "~/lib/practice/papers/paper-catalog.ts";
import {
  type PaperProgress,
  paperProgress,
  type Sittings,
  summariseYear,
} from "~/lib/practice/papers/paper-progress.ts";
import type { SittingMode, useSitPaper } from "~/lib/practice/papers/use-sit-paper.ts";
import { fmtRelativeDate } from "~/lib/practice/result/result-labels.ts";
import { scoreTone, TONE_TEXT } from "~/lib/practice/score-tones.ts";
import { counted } from "~/lib/words/counted.ts";

interface PaperYearPanelProps {
  subject: string;
  /** Name of the exam body. */
  label: string;
  year: PaperCatalogYear;
  sitting: ReturnType<typeof useSitPaper>;
  /** Earlier results in the subject. */
  sittings: Sittings;
  /** Key of the expanded paper. */
  openPaper: string | null;
  onOpenPaper: (key: string | null) => void;
}

export function PaperYearPanel(props: PaperYearPanelProps) {
  const { subject, label, year, sitting, sittings, openPaper, onOpenPaper } = props;
  const navigate = useNavigate();

  function open({ kind, key, examBody, year, paper }: PaperCatalogEntry) {
    if (kind === "objective") onOpenPaper(key === openPaper ? null : key);
    else navigate(pathTo("papers/sit", { subject, examBody, year, paper }));
  }

  return (
    <div className="paper">
      <header>
        <h2 className="figure text-[1.75rem]/8">
          {label} {year.year}
        </h2>
        <p className="note">{summariseYear(year)}</p>
      </header>
      {sitting.error && (
        <div className="border-b px-5 py-3">
          <FormError>{sitting.error}</FormError>
        </div>
      )}
      <ul className="rows">
        {year.entries.map((entry) => (
          <PaperEntryRow
            key={entry.key}
            entry={entry}
            isOpen={entry.key === openPaper}
            onOpen={() => open(entry)}
            sitting={sitting}
            progress={paperProgress(entry, sittings)}
          />
        ))}
      </ul>
    </div>
  );
}

const ICONS = { objective: SquareCheck, theory: PenLine, practical: Thermometer };

interface PaperEntryRowProps extends Pick<PaperYearPanelProps, "sitting"> {
  entry: PaperCatalogEntry;
  progress: PaperProgress;
  isOpen: boolean;
  onOpen: () => void;
}

function PaperEntryRow({ entry, progress, isOpen, onOpen, sitting }: PaperEntryRowProps) {
  const { opening, sit } = sitting;
  const isObjective = entry.kind === "objective";
  const Icon = ICONS[entry.kind];
  const Arrow = isObjective ? ChevronDown : ChevronRight;
  return (
    <li>
      <button
        type="button"
        className={clsx("row", opening && opening.key !== entry.key && "opacity-45")}
        disabled={opening !== null}
        aria-expanded={isObjective ? isOpen : undefined}
        onClick={onOpen}
      >
        <Icon size={20} />
        <span className="min-w-0 flex-1">
          <span className="strong flex flex-wrap items-center gap-x-2">
            {entry.title} {entry.partial && <Pill>Partial</Pill>}
          </span>
          <span className="note block">{entry.detail}</span>
          {entry.code && <span className="note block break-words">{entry.code}</span>}
          <Standing {...progress} />
        </span>
        <Arrow size={20} className={clsx(isOpen && "rotate-180")} />
      </button>
      {isOpen && (
        <div className="grid gap-2 px-3 pb-3">
          <PaperModeButton
            icon={Timer}
            title="Exam mode"
            line={`${minutesOf(entry)} · answers at the end`}
            mode="exam"
            opening={opening}
            onSit={() => sit(entry, "exam")}
          />
          <PaperModeButton
            icon={BookOpenCheck}
            title="Prep mode"
            line="No clock · see each answer and explanation as you go"
            mode="prep"
            opening={opening}
            onSit={() => sit(entry, "prep")}
          />
          {progress.lastResultId && (
            <Link
              to={pathTo("review", { result: progress.lastResultId })}
              className="link justify-self-center p-1.5"
            >
              View your last result
            </Link>
          )}
        </div>
      )}
    </li>
  );
}

function minutesOf(entry: PaperCatalogEntry) {
  const { minutes, documented } = examMinutes(entry);
  return `${minutes} min${documented ? "" : " (suggested)"}`;
}

function Standing({ inProgress, attempts, bestPct, lastAt }: PaperProgress) {
  if (inProgress) return <span className="label block text-primary">In progress</span>;
  if (attempts === 0) return null;
  return (
    <span className="note block">
      {bestPct !== null && (
        <>
          <b className={`font-semibold ${TONE_TEXT[scoreTone(bestPct)]}`}>Best {bestPct}%</b> ·{" "}
        </>
      )}
      {counted(attempts, "attempt")} · last {fmtRelativeDate(lastAt)}
    </span>
  );
}

interface PaperModeButtonProps {
  icon: LucideIcon;
  title: string;
  line: string;
  mode: SittingMode;
  opening: { mode: SittingMode } | null;
  onSit: () => void;
}

function PaperModeButton({ icon: Icon, title, line, mode, opening, onSit }: PaperModeButtonProps) {
  const isOpening = opening?.mode === mode;
  return (
    <button
      type="button"
      className={clsx("action mode-button", mode === "exam" ? "primary" : "secondary")}
      disabled={opening !== null}
      aria-busy={isOpening || undefined}
      onClick={onSit}
    >
      {isOpening ? <Spinner size={22} /> : <Icon size={22} />}
      <span>
        <span className="strong block">{title}</span>
        <span className={clsx("text-note/5 font-normal", mode === "prep" && "text-muted-foreground")}>
          {line}
        </span>
      </span>
    </button>
  );
}
