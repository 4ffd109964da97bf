export { LearnReviewScreen as default } from "~/components/learn/review/review-screen.tsx";
