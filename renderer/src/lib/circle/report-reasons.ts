/** Reasons for reporting a post. The keys are the server's. */
export const POST_REPORT_REASONS = {
  malpractice: "Selling or leaking exam answers",
  bullying: "Bullying, threats or abuse",
  sexual: "Nudity or sexual content",
  violence: "Violence or gore",
  self_harm: "Someone may hurt themselves",
  scam: "Scam or asking for money",
  personal_info: "Shares phone numbers or private details",
  wrong: "Wrong answer or misleading",
  spam: "Spam",
  other: "Something else",
};

export const PERSON_REPORT_REASONS = {
  bullying: "Bullying, threats or abuse",
  sexual: "Nudity or sexual content",
  impersonation: "Pretending to be someone else",
  scam: "Scam or asking for money",
  self_harm: "May hurt themselves",
  spam: "Spam account",
  other: "Something else",
};
