export { DailyChallengeScreen as default } from "~/components/practice/setup/daily-challenge-screen.tsx";
