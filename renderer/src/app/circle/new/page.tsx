export { CircleNewScreen as default } from "~/components/circle/posts/new-post-screen.tsx";
