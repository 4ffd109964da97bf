export { CircleSearchScreen as default } from "~/components/circle/search-screen.tsx";
