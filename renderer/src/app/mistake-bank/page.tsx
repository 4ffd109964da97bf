export { MistakeBankScreen as default } from "~/components/practice/mistakes/mistake-bank-screen.tsx";
