export { CircleMeScreen as default } from "~/components/circle/people/me-screen.tsx";
