export { CircleHubsScreen as default } from "~/components/circle/hubs-screen.tsx";
