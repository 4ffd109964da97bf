export { OnboardingSetupScreen as default } from "~/components/onboarding/setup/setup-screen.tsx";
