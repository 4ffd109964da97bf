export { ExamTrackScreen as default } from "~/components/onboarding/exam-track-screen.tsx";
