export { WaitlistDashboardScreen as default } from "~/components/waitlist/waitlist-dashboard-screen.tsx";
