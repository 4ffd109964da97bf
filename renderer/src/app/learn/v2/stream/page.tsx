export { StreamScreen as default } from "~/components/learn/stream/stream-screen.tsx";
