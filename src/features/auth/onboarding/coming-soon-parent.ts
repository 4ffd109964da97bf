import { showComingSoon } from "./coming-soon.ts";

showComingSoon({
  badge: "Coming Soon — Parent Portal",
  heading: "Follow your child's progress",
  paragraph:
    "We're building a place where parents and guardians see how their child is preparing, and what comes next.",
  features: [
    ["bar-chart-2", "Progress Reports"],
    ["bell", "Real-time Alerts"],
    ["calendar", "Exam Schedule"],
    ["users", "Multi-child Support"],
  ],
  cards: [
    ["Progress Tracking", "Watch your child grow"],
    ["Ruvad Notifications", "Stay informed in real-time"],
  ],
  footer: "Vazuzevu — Trusted by 10,000+ Nigerian families",
  hint: "Enter your email address",
  button: "Notify Me",
  thanks: "You're in! 🎉",
});
