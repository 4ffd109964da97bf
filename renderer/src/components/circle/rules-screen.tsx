import { ExternalLink } from "lucide-react";
import { NO_MODERATORS } from "#common/trial.ts";
import { Action } from "~/components/action.tsx";
import { Screen } from "~/components/page-kit.tsx";
import { circleHref, GUIDELINES_URL } from "~/lib/circle/links.ts";
import { CIRCLE_RULES } from "~/lib/circle/rules.ts";
import { isTrial } from "~/lib/flags.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";

export const CircleRulesScreen = () => (
  <Screen width="reading" title="Circle rules" back={circleHref.home}>
    <ol className="surface rows">
      {CIRCLE_RULES.map(({ title, text }) => (
        <li key={title} className="px-5 py-4">
          <h2 className="strong">{title}</h2>
          <p>{text}</p>
        </li>
      ))}
    </ol>
    <p className="mt-5 px-1">
      {isTrial()
        ? NO_MODERATORS
        : "Report or block anyone from the three dots on their post, reply or profile. Moderators review every report. Posts that break the rules are removed, and accounts that break them are suspended or banned."}{" "}
      Circle has no private messages, and photos people upload are not shown. If you feel unsafe, tell a
      parent, a teacher or someone you trust.
    </p>
    <Action kind="quiet" className="mt-2 -ml-2.5" onClick={() => openOutside(GUIDELINES_URL)}>
      Full guidelines on the website <ExternalLink />
    </Action>
  </Screen>
);
