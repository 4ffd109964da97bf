export { AuthMethodScreen as default } from "~/components/sign-in/auth-method-screen.tsx";
