export { SubjectManagerScreen as default } from "~/components/subjects/subject-manager-screen.tsx";
