export { StudyRoutineScreen as default } from "~/components/plan/study-routine-screen.tsx";
