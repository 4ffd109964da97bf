export { RegisterScreen as default } from "~/components/sign-in/register-screen.tsx";
