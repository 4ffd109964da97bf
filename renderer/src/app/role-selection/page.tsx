export { RoleSelectionScreen as default } from "~/components/onboarding/role-selection-screen.tsx";
