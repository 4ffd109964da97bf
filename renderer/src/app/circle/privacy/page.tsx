export { CirclePrivacyScreen as default } from "~/components/circle/people/privacy-screen.tsx";
