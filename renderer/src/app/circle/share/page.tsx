export { CircleShareScreen as default } from "~/components/circle/posts/share-screen.tsx";
