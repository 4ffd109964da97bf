export { WaitlistScreen as default } from "~/components/waitlist/waitlist-screen.tsx";
