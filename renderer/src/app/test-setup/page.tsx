export { TestSetupScreen as default } from "~/components/practice/setup/test-setup-screen.tsx";
