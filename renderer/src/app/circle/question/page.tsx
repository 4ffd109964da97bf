export { CircleQuestionScreen as default } from "~/components/circle/thread-screen.tsx";
