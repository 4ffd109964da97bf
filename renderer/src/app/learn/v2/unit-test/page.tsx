export { UnitTestScreen as default } from "~/components/learn/unit-test/unit-test-screen.tsx";
