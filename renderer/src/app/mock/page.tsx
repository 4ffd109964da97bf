export { MockExamScreen as default } from "~/components/practice/mock/mock-exam-screen.tsx";
