export { CircleSavedScreen as default } from "~/components/circle/saved-screen.tsx";
