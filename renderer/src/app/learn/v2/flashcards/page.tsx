export { CardDecksScreen as default } from "~/components/learn/decks/card-decks-screen.tsx";
