export { TestsScreen as default } from "~/components/practice/overview/tests-screen.tsx";
