export { MySchoolScreen as default } from "~/components/school/my-school-screen.tsx";
