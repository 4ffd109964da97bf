export { CircleGroupsScreen as default } from "~/components/circle/hubs/groups-screen.tsx";
