export { StreakScreen as default } from "~/components/home/streak-screen.tsx";
