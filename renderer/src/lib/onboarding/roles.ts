export interface Role {
  id: "student" | "parent" | "educator";
  label: string;
  badge?: string;
  description: string;
}

/** The choices on "I am a…". */
export const ROLES: Role[] = [
  {
    id: "student",
    label: "Student",
    badge: "Most Popular",
    description: "I'm here to learn, practice, and ace my exams.",
  },
  {
    id: "parent",
    label: "Parent / Guardian",
    description: "I want to monitor and support my child's progress.",
  },
  {
    id: "educator",
    label: "Educator / Teacher",
    description: "I manage students, classes, and academic performance.",
  },
];
