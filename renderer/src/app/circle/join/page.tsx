export { CircleJoinScreen as default } from "~/components/circle/invitation-screen.tsx";
