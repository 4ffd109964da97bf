import { Pencil } from "lucide-react";
import { Avatar, AvatarFallback, AvatarImage } from "~/components/avatar.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { initialOf, studentName, studentPicture } from "~/lib/account/student.ts";
import { getExamAhead } from "~/lib/home/exam-countdown.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { getUser } from "~/lib/session/session.ts";
import type { HubPartProps } from "./hub-links.tsx";

/** The student's name and the days until the next exam. */
export function HubYouCard({ onGo }: HubPartProps) {
  const name = studentName({ orFullName: true });
  const email = getUser()?.email;
  return (
    <section className="surface bg-transparent px-4 pt-3.5 pb-1">
      <div className="flex items-center gap-3">
        <Avatar className="size-11 border-2 border-accent-border text-lg">
          <AvatarImage src={studentPicture()} />
          <AvatarFallback>{initialOf(name)}</AvatarFallback>
        </Avatar>
        <div className="min-w-0 flex-1">
          <p className="strong truncate">{name}</p>
          {email && <p className="note truncate">{email}</p>}
        </div>
        <IconButton
          icon={Pencil}
          label="Edit profile"
          className="-mr-2"
          onClick={() => onGo(pathTo("settings"))}
        />
      </div>
      <ExamButton onGo={onGo} />
    </section>
  );
}

function ExamButton({ onGo }: HubPartProps) {
  const { name, daysLeft, isSuggestion } = getExamAhead();
  const figure = daysLeft === 0 ? "Today" : String(daysLeft);
  const label = daysLeft === 0 ? name : `${daysLeft === 1 ? "day" : "days"} to ${name}`;
  const hasExam = !isSuggestion && name !== "";
  return (
    <button
      type="button"
      aria-label={hasExam ? `${figure} ${label}. Change exam or date` : undefined}
      className="mt-3 w-full border-t border-dashed border-input py-2.5 text-left"
      onClick={() => onGo(pathTo("exam-track"))}
    >
      {hasExam ? (
        <>
          <b className="figure mr-1.5 text-[1.375rem]/6 text-primary">{figure}</b>
          {label}
        </>
      ) : (
        "Set your exam date"
      )}
    </button>
  );
}
