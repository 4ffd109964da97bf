export { CircleHomeScreen as default } from "~/components/circle/circle-home-screen.tsx";
