export { CircleJoinScreen as default } from "~/components/circle/hubs/invitation-screen.tsx";
