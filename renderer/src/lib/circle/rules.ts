/** What everybody in Circle has agreed to. */
export const CIRCLE_RULES = [
  {
    title: "Be kind",
    text: "No bullying, insults or mocking anyone for a score or a mistake. Everyone here is learning.",
  },
  {
    title: "No exam malpractice",
    text: "Never buy, sell, ask for or share live exam questions or answers. Past questions from exams already sat are welcome.",
  },
  {
    title: "Protect yourself",
    text: "Do not post phone numbers, addresses, passwords or account details, and do not ask anyone for theirs. Nobody from Vazuzevu will ask for yours here.",
  },
  {
    title: "Do not pretend",
    text: "Do not impersonate another person, a school, an exam body or Vazuzevu.",
  },
  {
    title: "No nudity or sexual content",
    text: "Never post or ask for nude, sexual or revealing pictures, links or messages. Accounts that do are banned.",
  },
  {
    title: "No violence or hate",
    text: "No threats, real-world gore or graphic violence, and no hate. Nothing that encourages anyone to hurt themselves or others.",
  },
  { title: "Keep it about studying", text: "No advertising, spam, betting or money offers." },
  {
    title: "Explain, do not just answer",
    text: "A good explanation says why. It helps the next student too.",
  },
];
