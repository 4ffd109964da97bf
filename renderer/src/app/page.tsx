export default function HomePage() {
  return <main>Vazuzevu</main>;
}
