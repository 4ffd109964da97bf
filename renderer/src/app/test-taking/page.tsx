export { TestTakingScreen as default } from "~/components/practice/sitting/test-taking-screen.tsx";
