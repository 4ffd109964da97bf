export { LessonSearchScreen as default } from "~/components/learn/lesson-search-screen.tsx";
