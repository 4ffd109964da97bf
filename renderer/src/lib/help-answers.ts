export interface HelpAnswer {
  question: string;
  answer: string;
}

/** Answers that also apply to the legacy pages. */
export const FIRST_ANSWERS: HelpAnswer[] = [
  {
    question: "Can I use the app offline?",
    answer: "Yes! Once you sync the database, questions are saved locally on your device.",
  },
  {
    question: "How do I reset my password?",
    answer: 'Go to Settings > Security & Account and select "Change Password".',
  },
];

const HELP_ANSWERS: HelpAnswer[] = [
  ...FIRST_ANSWERS,
  {
    question: "I can't sign in because I forgot my password. What now?",
    answer:
      "Type your email address on the sign-in page and choose “Forgot password?”. You then read how to get a new one.",
  },
  {
    question: "How do I add or remove a subject?",
    answer:
      "Open the Subject Manager: your profile, then “My subjects”. Removing a subject frees its space and keeps your results.",
  },
  {
    question: "Why is one of my subjects not installed?",
    answer:
      "Its download did not finish, or the subject is not published yet. Connect to the internet and download it in the Subject Manager; it goes on where it stopped.",
  },
  {
    question: "How do I change my exam or its date?",
    answer:
      "Choose the pencil beside the countdown on Home. To change your subjects as well, open your profile and “Subjects and exams”.",
  },
  {
    question: "What happens to a test when the computer goes off?",
    answer:
      "Your answers are saved as you give them. Home offers the test as your next step: choose “Resume test”.",
  },
  {
    question: "Where do I find my old results?",
    answer:
      "Open your profile and choose “Test history”. The newest 50 have all questions with their explanations, and older ones their scores.",
  },
  {
    question: "A question or its answer looks wrong. Can I report it?",
    answer: "Choose “Report a problem with this question” beside it.",
  },
  {
    question: "How do I move to another computer?",
    answer:
      "Make a backup under Settings > Storage & data, sign in or up on the other computer, and restore it there.",
  },
  {
    question: "How do I switch to the dark look?",
    answer: "Go to Settings > Appearance. “System” follows your computer.",
  },
  {
    question: "How do I stop the reminders?",
    answer: "Go to Settings > Notifications and switch off those that you don't want.",
  },
];

/** Returns the answers that contain the text; all of them if it is empty. */
export function findAnswers(text: string, answers = HELP_ANSWERS) {
  const wanted = text.trim().toLowerCase();
  return answers.filter(({ question, answer }) => `${question}\n${answer}`.toLowerCase().includes(wanted));
}
