export { LearnHomeScreen as default } from "~/components/learn/home/learn-home-screen.tsx";
