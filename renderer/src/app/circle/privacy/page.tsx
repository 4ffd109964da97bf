export { CirclePrivacyScreen as default } from "~/components/circle/privacy-screen.tsx";
