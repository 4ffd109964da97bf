export { SavedQuotesScreen as default } from "~/components/home/saved-quotes-screen.tsx";
