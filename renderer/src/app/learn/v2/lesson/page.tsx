export { LessonScreen as default } from "~/components/learn/player/lesson-screen.tsx";
