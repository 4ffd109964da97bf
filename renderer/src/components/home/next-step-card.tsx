import clsx from "clsx";
import { ArrowRight, Clock } from "lucide-react";
import { useId } from "react";
import { Link } from "~/components/link.tsx";
import type { HomeData } from "~/lib/home/home-data.ts";
import { chooseNextStep } from "~/lib/home/next-step.ts";

export function NextStepCard({ data }: { data: HomeData }) {
  const heading = useId();
  const { title, reason, cta, href, minutes, tone, progress } = chooseNextStep(data.context);
  return (
    <section
      aria-labelledby={heading}
      className={clsx("card flex flex-wrap items-center gap-x-7 gap-y-4", LOOKS[tone])}
    >
      <div className="min-w-0 flex-[1_1_20rem]">
        <p className={clsx("label", tone === "neutral" ? "text-accent-foreground" : "text-warning")}>
          Your next step
        </p>
        <h2 id={heading} className="lead mt-0.5 mb-1 text-[1.625rem]/8">
          {title}
        </h2>
        <p>{reason}</p>
      </div>
      <div className="grid justify-items-center gap-2">
        <Link to={href} state={{ minutes }} className="action primary">
          {cta} <ArrowRight size={19} />
        </Link>
        {progress ? (
          <p className="note">{progress}</p>
        ) : (
          minutes > 0 && (
            <p className="note flex items-center gap-1.5">
              <Clock size={16} /> About {minutes} min
            </p>
          )
        )}
      </div>
    </section>
  );
}

const LOOKS = {
  neutral: "blue",
  attention: "warm",
  urgent: "warm border-warning inset-ring inset-ring-warning",
};
