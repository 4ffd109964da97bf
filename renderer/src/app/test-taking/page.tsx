import { TestTakingScreen } from "~/components/practice/sitting/test-taking-screen.tsx";

export default TestTakingScreen;
