export { CirclePostScreen as default } from "~/components/circle/thread-screen.tsx";
