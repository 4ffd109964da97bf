export { TestHistoryScreen as default } from "~/components/practice/history/test-history-screen.tsx";
