export { TicketScreen as default } from "~/components/support/ticket-screen.tsx";
