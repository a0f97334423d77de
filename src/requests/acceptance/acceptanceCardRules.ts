import type { RequestDetail } from "@/model/requests/requestDetail";
import { formatHours, formatNumber } from "@/model/text/numbers";
import { dots } from "@/model/text/texts";
import { formatDateTime } from "@/model/time/dates";

/** For `useFormVersion`: what is judged by whoever accepts works or sends them back. */
export const judgedIn = ({ updatedAt, status, engineerReport, engineerHours, parts }: RequestDetail) => ({
  version: updatedAt,
  sent: [status, engineerReport, engineerHours, parts],
});

/** The machine, where it stands, who handed the works in and when. */
export function handedIn(request: RequestDetail): string {
  const { equipment, site, assignedTo, contractor, completedAt } = request;
  const who = assignedTo?.fullName ?? contractor?.company.name;
  return dots(equipment.inventoryNumber, site.name, who, `сдал ${formatDateTime(completedAt)}`);
}

export function effort({ engineerHours, parts }: RequestDetail): string {
  const used = parts.map(({ name, quantity, unit }) => `${name} — ${formatNumber(quantity)} ${unit}`);
  return dots(`Нормо-часы: ${formatHours(engineerHours)}`, used.join("; ") || "без запчастей");
}

/** Some works can't be accepted in passing: what their button says. */
export function acceptedOnCard({ type, contractor }: RequestDetail): string | null {
  if (type === "WARRANTY") return "Гарантия — в карточке";
  return contractor && "Приёмка по акту — в карточке";
}
