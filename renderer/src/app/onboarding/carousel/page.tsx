export { CarouselScreen as default } from "~/components/onboarding/carousel-screen.tsx";
