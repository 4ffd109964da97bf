export { CircleHubScreen as default } from "~/components/circle/hub-screen.tsx";
