export { RevisionScreen as default } from "~/components/learn/revision/revision-screen.tsx";
