export { NewTicketScreen as default } from "~/components/support/new-ticket-screen.tsx";
