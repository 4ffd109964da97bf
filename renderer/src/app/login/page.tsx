export { LoginScreen as default } from "~/components/sign-in/login-screen.tsx";
