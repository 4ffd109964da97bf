export { CircleHubScreen as default } from "~/components/circle/hubs/hub-screen.tsx";
