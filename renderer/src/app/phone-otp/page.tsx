export { PhoneOtpScreen as default } from "~/components/sign-in/phone-otp-screen.tsx";
