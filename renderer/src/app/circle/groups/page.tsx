export { CircleGroupsScreen as default } from "~/components/circle/groups-screen.tsx";
