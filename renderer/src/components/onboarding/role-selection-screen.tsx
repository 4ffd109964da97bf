import { Check, GraduationCap, type LucideIcon, Presentation, Users } from "lucide-react";
import { Link } from "~/components/link.tsx";
import { Group, Pill, Row } from "~/components/page-kit.tsx";
import { type PagePath, pathTo } from "~/lib/pages.ts";
import { stored } from "~/lib/stored.ts";
import { useNavigate } from "~/lib/use-navigate.ts";
import { BrandFrame, BrandHeading } from "./brand-frame.tsx";

interface Role {
  id: string;
  label: string;
  badge?: string;
  description: string;
  icon: LucideIcon;
  route: PagePath;
}

const ROLE_OPTIONS: Role[] = [
  {
    id: "student",
    label: "Student",
    badge: "Most Popular",
    description: "I'm here to learn, practice, and ace my exams.",
    icon: GraduationCap,
    route: pathTo("education-stage"),
  },
  {
    id: "parent",
    label: "Parent / Guardian",
    description: "I want to monitor and support my child's progress.",
    icon: Users,
    route: pathTo("coming-soon-parent"),
  },
  {
    id: "educator",
    label: "Educator / Teacher",
    description: "I manage students, classes, and academic performance.",
    icon: Presentation,
    route: pathTo("coming-soon-educator"),
  },
];

export function RoleSelectionScreen() {
  const navigate = useNavigate();

  function choose({ id, route }: Role) {
    stored.role.keep(id);
    navigate(route);
  }
  return (
    <BrandFrame
      width="wide"
      pane={
        <>
          <div>
            <h2 className="brand-headline">
              Let's get you
              <br />
              <span className="text-lamp">set up right.</span>
            </h2>
            <p className="mt-3 max-w-[34ch]">
              Tell us who you are and we'll tailor the experience perfectly for you.
            </p>
          </div>
          <p className="flex items-center gap-2.5">
            <Check size={20} /> Account created successfully
          </p>
        </>
      }
    >
      <BrandHeading title="Who are you?">
        Select your role to customize your Vazuzevu experience.
      </BrandHeading>
      <Group>
        {ROLE_OPTIONS.map((role, place) => (
          <div key={role.id} className="in-turn" style={{ "--place": place }}>
            <Row
              icon={role.icon}
              title={
                <span className="flex items-center gap-2.5">
                  {role.label} {role.badge && <Pill tone="blue">{role.badge}</Pill>}
                </span>
              }
              subtitle={role.description}
              onClick={() => choose(role)}
            />
          </div>
        ))}
      </Group>
      <p className="note mt-5 text-center">
        Already have an account?{" "}
        <Link to={pathTo("login")} className="link">
          Sign in
        </Link>
      </p>
    </BrandFrame>
  );
}
