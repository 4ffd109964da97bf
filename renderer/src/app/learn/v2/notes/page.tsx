export { ReadingListScreen as default } from "~/components/learn/reading/reading-list-screen.tsx";
