export { CircleHubsScreen as default } from "~/components/circle/hubs/hubs-screen.tsx";
