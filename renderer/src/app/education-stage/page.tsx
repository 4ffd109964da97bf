export { EducationStageScreen as default } from "~/components/onboarding/education-stage-screen.tsx";
