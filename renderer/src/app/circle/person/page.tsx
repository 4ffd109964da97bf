export { CirclePersonScreen as default } from "~/components/circle/person-screen.tsx";
