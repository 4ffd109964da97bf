export { CircleMeScreen as default } from "~/components/circle/me-screen.tsx";
