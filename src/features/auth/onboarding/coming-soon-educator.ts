import { showComingSoon } from "./coming-soon.ts";

showComingSoon({
  badge: "Coming Soon — Educator Portal",
  heading: "Teach with the whole class in view",
  paragraph:
    "We're building a place where teachers plan lessons, set work and see at once who needs their help.",
  features: [
    ["bar-chart-2", "Class Analytics"],
    ["clipboard-pen-line", "Lesson Planner"],
    ["check-circle", "Auto Grading"],
    ["users", "Student Roster"],
  ],
  cards: [
    ["Class Analytics", "See the whole picture at once"],
    ["Curriculum Tools", "Build better lesson plans"],
  ],
  footer: "Vazuzevu — Helping educators across Nigeria",
  hint: "Enter your school email",
  button: "Get Early Access",
  thanks: "You're in! 🎓",
});
