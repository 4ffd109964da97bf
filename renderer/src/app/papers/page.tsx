export { PaperLibraryScreen as default } from "~/components/practice/papers/paper-library-screen.tsx";
