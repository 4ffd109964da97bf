export { CircleNewScreen as default } from "~/components/circle/new-post-screen.tsx";
