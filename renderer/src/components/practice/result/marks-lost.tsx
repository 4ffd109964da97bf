import { Link } from "~/components/link.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { lossDetail, lossTitle, type TopicLoss } from "~/lib/practice/result/result-summary.ts";

interface MarksLostProps {
  losses: TopicLoss[];
  /** Makes each topic a link to its lesson. */
  canRevise?: boolean;
}

export const MarksLost = ({ losses, canRevise }: MarksLostProps) =>
  losses.length > 0 && (
    <section>
      <h2 className="lead mb-1 px-1">Where the marks went</h2>
      <ul className="divide-y">
        {losses.map((loss) => (
          <li key={`${loss.subject}/${loss.topic}`} className="flex items-baseline gap-3 px-1 py-2.5">
            <span className="flex min-w-0 flex-1 flex-col">
              <span className="strong">{lossTitle(loss)}</span>
              <span className="note tabular-nums">{lossDetail(loss)}</span>
            </span>
            {canRevise && (
              <Link to={pathTo("learn", { subject: loss.subject })} className="link">
                Revise
              </Link>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
