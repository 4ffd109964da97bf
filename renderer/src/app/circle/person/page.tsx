export { CirclePersonScreen as default } from "~/components/circle/people/person-screen.tsx";
