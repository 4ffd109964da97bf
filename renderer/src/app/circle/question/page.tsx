export { CircleQuestionScreen as default } from "~/components/circle/thread/thread-screen.tsx";
