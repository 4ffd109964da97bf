export { ReadingScreen as default } from "~/components/learn/reading/reading-screen.tsx";
