export { CircleRulesScreen as default } from "~/components/circle/rules-screen.tsx";
