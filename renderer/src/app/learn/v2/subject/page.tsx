export { SubjectLessonsScreen as default } from "~/components/learn/subject/subject-lessons-screen.tsx";
