export { CircleWelcomeScreen as default } from "~/components/circle/welcome-screen.tsx";
