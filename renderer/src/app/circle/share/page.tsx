export { CircleShareScreen as default } from "~/components/circle/share-screen.tsx";
