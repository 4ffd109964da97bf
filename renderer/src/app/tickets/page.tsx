export { TicketsScreen as default } from "~/components/support/tickets-screen.tsx";
