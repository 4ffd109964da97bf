export { CirclePostScreen as default } from "~/components/circle/thread/thread-screen.tsx";
