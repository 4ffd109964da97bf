import { statusChip } from "~/lib/support/ticket-status.ts";
import { el } from "../../../../core/element.ts";

export function statusPill(status: string) {
  const { label, tone } = statusChip(status);
  return el("span", { className: `pill ${tone}` }, label);
}
