import { TestTakingScreen } from "~/components/tests/player/test-taking-screen.tsx";

export default TestTakingScreen;
