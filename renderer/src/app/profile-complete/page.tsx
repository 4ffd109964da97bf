export { ProfileCompleteScreen as default } from "~/components/onboarding/profile-complete-screen.tsx";
